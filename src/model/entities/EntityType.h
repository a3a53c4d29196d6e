/*
 * Numbers the kinds and states of entities. The values are written out because they leave the
 * program, so an existing number must keep its meaning and a new entry needs one that is unused.
 */
#pragma once

namespace vardel {

// The kinds of stored rows, as numbered in the database and by the cloud.
enum class EntityType : int {
    // No kind is 0, so an Entity made without a type holds a value outside this list.
    Relation = 1,
    BootstrapSystem = 10,
    BootstrapUser = 11,
    BootstrapCompany = 12,
    SoftwareTarget = 20,
    SoftwareCohort = 21,
    User = 100,
    Company = 200,
    Account = 201,
    Project = 202,
    Settings = 300,
    EdgeStyleSet = 301,
    LayoutConfig = 302,
    Job = 400,
    Drawing = 401,
    Layout = 402,
    Dropin = 403,
    JobDetail = 404,
    Photo = 405,
    Signature = 406,
    Hardware = 500,
    ContainerWork = 1000,
    ContainerSettings = 1001,
    ContainerConfig = 1002,
    ContainerDropins = 1003,
    ContainerProfile = 1004,
    ContainerLocalWork = 1100,
    ContainerLocalSettings = 1101,
    ContainerLocalDropins = 1102,
    ContainerSharedConfig = 1200,
    ContainerSharedDropins = 1201,
    ContainerSharedHardware = 1202,
    AssetJpgOriginal = 2000,
    AssetJpgThumbnail = 2001,
};

enum class EntityStatus : int {
    // Being 0, this is the status of a new Entity until another is set.
    Inactive = 0,
    Active = 1,
    Deleted = 10,
    Archived = 11,
    Suspended = 100,
    Disabled = 101,
    Terminated = 102,
};

} // namespace vardel

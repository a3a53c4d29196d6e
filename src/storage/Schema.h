#pragma once

namespace SQLite {
class Database;
}

namespace vardel {

struct SchemaVersion;

SchemaVersion readSchemaVersion(SQLite::Database &connection);

// Brings a file to the current schema in one transaction; rows are kept. A version that nobody knows how to
// bring up to date is logged and left as it is. Throws SQLite::Exception, the file is then unchanged.
void migrate(SQLite::Database &connection);

} // namespace vardel

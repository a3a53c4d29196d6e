import QtQuick
import Vardel.Ui

// Menus of the home page, and how the jobs stand with the cloud.
TitleBar {
    id: bar

    required property HomePageModel home
    required property date now // times are told from here
    required property string currentJob // that is exported; empty: the user is told how to choose one

    menus: TitleMenus {
        FlyoutMenu {
            objectName: "menuFile"
            title: Texts.of("Home_Menu_File")

            MenuEntry {
                objectName: "menuNewJob"
                text: Texts.of("Home_NewJob")
                icon.name: "add"
                enabled: bar.home.canTemplate
                onTriggered: bar.home.createJob("File")
            }
            MenuEntry {
                objectName: "menuImportJobs"
                text: Texts.of("Home_Menu_ImportJobs")
                icon.name: "file_open"
                onTriggered: bar.home.importJobs()
            }
            MenuEntry {
                objectName: "menuImportDropin"
                text: Texts.of("Home_Menu_ImportDropin")
                icon.name: "dropin"
                enabled: bar.home.canTemplate
                onTriggered: bar.home.importDropIn()
            }
            MenuEntry {
                objectName: "menuExportJob"
                text: Texts.of("Home_Menu_ExportJob")
                icon.name: "folder_zip"
                enabled: bar.home.canExport
                onTriggered: bar.home.exportJob(bar.currentJob)
            }
            MenuLine {}
            MenuEntry {
                objectName: "signOut"
                text: Texts.of("Home_Menu_SignOut")
                icon.name: "logout"
                onTriggered: Shell.signOut()
            }
            MenuEntry {
                objectName: "quit"
                text: Texts.of("Home_Menu_Quit")
                icon.name: "close"
                onTriggered: Shell.quit()
            }
        }
        FlyoutMenu {
            title: Texts.of("Home_Menu_View")

            MenuEntry {
                objectName: "allJobs"
                text: Texts.of("Home_Menu_AllJobs")
                onTriggered: bar.home.showAllJobs()
            }
            MenuEntry {
                objectName: "myJobs"
                text: Texts.of("Home_Menu_MyJobs")
                onTriggered: bar.home.showMyJobs()
            }
            MenuLine {}
            MenuEntry {
                objectName: "menuFilter"
                text: Texts.of("Home_Menu_Filter")
                icon.name: "filter_list"
                onTriggered: bar.home.editFilters()
            }
        }
        FlyoutMenu {
            title: Texts.of("Home_Menu_Sync")

            MenuEntry {
                text: Texts.of("Home_Menu_SyncJobs")
                icon.name: "sync"
                enabled: Shell.isCloudConnected && Shell.canSync
                onTriggered: bar.home.synchronizeFromMenu("Jobs")
            }
            MenuEntry {
                text: Texts.of("Home_Menu_SyncDropins")
                icon.name: "dropin"
                enabled: Shell.isCloudConnected
                onTriggered: bar.home.synchronizeFromMenu("DropIns")
            }
            MenuEntry {
                text: Texts.of("Home_Menu_SyncAll")
                icon.name: "cloud_sync"
                enabled: Shell.isCloudConnected && Shell.canSync
                onTriggered: bar.home.synchronizeFromMenu("All")
            }
            MenuLine {}
            MenuEntry {
                objectName: "syncSettings"
                text: Texts.of("Home_Menu_SyncSettings")
                icon.name: "settings"
                onTriggered: Shell.showDialog("SettingsDialog", "sync")
            }
        }
        SettingsMenu {}
        HelpMenu {}
    }

    notes: [
        TitleNote {
            readonly property JobListModel jobs: bar.home.jobs

            objectName: "jobCount"
            visible: jobs.total > 0 && !Shell.isSyncing
            onClicked: bar.home.editFilters()
            icon.name: "filter_list"
            text: jobs.found === jobs.total ? Texts.of(jobs.total === 1 ? "Home_CountOne" : "Home_Count").arg(jobs.total)
                                            : Texts.of("Home_CountFound").arg(jobs.found).arg(jobs.total)
        },
        TitleNote {
            objectName: "syncState"
            icon.name: "sync"
            text: {
                if (Shell.isSyncing || Shell.isSyncingPhotos)
                    return Shell.syncProgress > 0 ? Texts.of("Home_SyncingPart").arg(Math.floor(100 * Shell.syncProgress)) : Texts.of("Home_Syncing")
                if (isNaN(Shell.lastSync))
                    return Texts.of("Home_NotSynced")
                const ago = Texts.ago(Shell.lastSync, bar.now)
                return Texts.of("Home_Synced").arg(/\d/.test(ago) ? ago : ago.toLowerCase())
            }
            enabled: Shell.canSync
            onClicked: Shell.sync()
        },
        TitleNote {
            objectName: "cloudState"
            enabled: false
            icon.name: Shell.isCloudConnected ? "cloud_done" : "cloud_off"
            iconColor: Shell.isCloudConnected ? Theme.titleOk : Theme.titleWarn
            text: Texts.of(Shell.isCloudConnected ? "Home_StateOnline" : "Home_StateOffline")
        },
        TitleNote {
            objectName: "notices"
            icon.name: "notifications"
            iconColor: badge ? Theme.titleInk : Theme.titleInk2
            badge: news.notices.length
            Accessible.name: Texts.of("Home_Notices") + (badge ? " " + badge : "")
            onClicked: Shell.showDialog("Notices")

            News { id: news }
        }
    ]
}

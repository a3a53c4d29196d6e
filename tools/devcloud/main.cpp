/*
 * Runs a DevCloud until the event loop ends, with the port and data file from the command line and
 * the account from the environment. Standard output carries the address alone, once the server
 * listens; complaints go to standard error. The exit code is 2 without an account and 1 when the
 * start fails.
 */
#include "devcloud/DevCloud.h"

#include <QCommandLineParser>
#include <QCoreApplication>

#include <cstdio>

using namespace vardel;

int main(int argc, char **argv)
{
    QCoreApplication app(argc, argv);
    QCommandLineParser parser;
    parser.setApplicationDescription(
        "A stand-in of the cloud with two demo companies, on this machine only. Prints its address.\n"
        "DEVCLOUD_USER and DEVCLOUD_PASSWORD name the demo account.");
    parser.addHelpOption();
    const QCommandLineOption port("port", "Port to listen on; a free one when left out.", "port", "0");
    const QCommandLineOption data("data", "File that keeps the company between starts.", "file");
    parser.addOptions({port, data});
    parser.process(app);

    const DevAccount account{
        qEnvironmentVariable("DEVCLOUD_USER"), qEnvironmentVariable("DEVCLOUD_PASSWORD")};
    if (account.email.isEmpty() || account.password.isEmpty()) {
        std::fputs("Set DEVCLOUD_USER and DEVCLOUD_PASSWORD to the demo account.\n", stderr);
        return 2;
    }
    try {
        DevCloud cloud(account, parser.value(data));
        // Text that is no number from 0 to 65535 becomes 0, the same as leaving the option out.
        if (!cloud.start(parser.value(port).toUShort())) {
            std::fprintf(stderr, "cannot listen on port %s\n", qPrintable(parser.value(port)));
            return 1;
        }
        std::puts(qPrintable(cloud.baseUri()));
        // Into a pipe the output is buffered, and exec() does not return while the server runs:
        // without this a waiting script would not see the address.
        std::fflush(stdout);
        return app.exec();
    } catch (const std::exception &error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}

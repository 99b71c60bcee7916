// swift-tools-version: 5.9
import PackageDescription

let package = Package(
    name: "KeldaUptime",
    platforms: [.iOS(.v16)],
    products: [.library(name: "KeldaUptime", targets: ["UptimePlugin"])],
    dependencies: [.package(url: "https://github.com/ionic-team/capacitor.git", from: "9.0.0")],
    targets: [
        .target(
            name: "UptimePlugin",
            dependencies: [.product(name: "Capacitor", package: "capacitor")],
            path: "ios")
    ]
)

/** The latest patch release of each minor version. */
const releases = [
  ...[
    "1.0.7",
    "1.1.8",
    "1.2.7",
    "1.3.10",
    "1.4.12",
    "1.5.8",
    "1.6.13",
    "1.7.16",
    "1.8.15",
    "1.9.11",
  ],
  ...["1.10.13", "1.11.10", "1.12.10", "1.13.12", "1.14.10", "1.15.12", "1.16.15", "1.17.17"],
  ...["1.18.20", "1.19.16", "1.20.15", "1.21.14", "1.22.17", "1.23.17", "1.24.17", "1.25.16"],
  ...["1.26.15", "1.27.16", "1.28.15", "1.29.15", "1.30.14", "1.31.14", "1.32.13", "1.33.10"],
  ...["1.34.6", "1.35.3"],
];

/** By major and minor version: `kubectlVersions.get("1.30")` is "1.30.14". */
export const kubectlVersions: ReadonlyMap<string, string> = new Map(
  releases.map((release) => [release.slice(0, release.lastIndexOf(".")), release]),
);

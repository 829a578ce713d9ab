import { execFileSync } from "node:child_process";
import { createHash, createPrivateKey, sign } from "node:crypto";
import { cp, mkdir, mkdtempDisposable, readFile, writeFile } from "node:fs/promises";
import { findPackageJSON } from "node:module";
import { tmpdir } from "node:os";
import { dirname, join, relative, resolve } from "node:path";
import manifest from "#package.json" with { type: "json" };
import { getCliProgram } from "#shell/command-line/places.ts";
import { getFeedName, getSignedText } from "#shell/updates/contracts.ts";
import { loadedOnDemand } from "./build-main.ts";
import { getNotices } from "./notices.ts";

// Makes the archive that users install, for the platform that it runs on. With a key, as in
// `OSTREL_UPDATE_KEY=key.pem npm run package`, also the feed by which older versions hear of it.

const output = resolve(process.argv[2] ?? "dist");
const { platform, arch } = process;
const { version, productName, main } = manifest;

/** Gives nothing for an optional package that other platforms have. */
const findPackage = (name: string, from: string) => {
  try {
    return dirname(findPackageJSON(name, from) ?? "");
  } catch {
    return undefined;
  }
};

/** Packages that others name for browsers or for web servers, and load nowhere else. */
const packagesForOthers = [
  "@azure/msal-browser",
  "@hono/node-server",
  "cors",
  "cross-spawn",
  "eventsource",
  "express",
  "express-rate-limit",
  "hono",
  "pkce-challenge",
  "raw-body",
];

/** The folders of packages, with those of all that they depend on. */
const findPackages = async (
  names: readonly string[],
  from = resolve("package.json"),
  found = new Set<string>(),
): Promise<ReadonlySet<string>> => {
  for (const name of names) {
    const folder = findPackage(name, from);

    if (folder && !found.has(folder) && !packagesForOthers.includes(name)) {
      found.add(folder);
      const file = join(folder, "package.json");
      const { dependencies, optionalDependencies } = JSON.parse(await readFile(file, "utf8"));
      await findPackages(Object.keys({ ...dependencies, ...optionalDependencies }), file, found);
    }
  }

  return found;
};

/** What a package brings for developers and for other platforms is half of it. */
const isForOthers = (path: string) =>
  /\.(?:map|[cm]?ts|md)$|\/dist\/(?:browser|react-native|workerd)$/.test(path);

/** In the archive, it and our Node.js find each other wherever the user has put them, and links to them. */
const writeClientScript = async (application: string) => {
  const program = getCliProgram(platform, arch);
  const path = join(application, "resources", program);
  const node = relative(dirname(path), join(application, "node"));
  await writeFile(
    path,
    `#!/bin/sh\nprogram=$(readlink -f "$0")\nexec "\${program%/*}/${node}" "$program.cjs" "$@"\n`,
  );
};

const copyApplication = async (application: string) => {
  await mkdir(application);
  await writeFile(
    join(application, "package.json"),
    JSON.stringify({ name: manifest.name, productName, version, main }),
  );
  await cp("static", join(application, "static"), {
    recursive: true,
    filter: (path) => !path.endsWith(".map"),
  });
  await cp("resources", join(application, "resources"), {
    recursive: true,
    verbatimSymlinks: true,
  });
  await writeClientScript(application);
  await writeFile(join(application, "LICENCES.txt"), getNotices());

  for (const folder of await findPackages(loadedOnDemand)) {
    await cp(folder, join(application, relative(".", folder)), {
      recursive: true,
      filter: (path) => !isForOthers(path),
    });
  }

  const node = join(application, "node");
  await cp(process.execPath, node);
  // Its names are a fifth of it.
  execFileSync("strip", [node]);
};

const writeFeed = async (archive: string, key: string) => {
  const content = await readFile(join(output, archive));
  const sha512 = createHash("sha512").update(content).digest("hex");
  const release = { version, file: archive, size: content.length, sha512 };
  const name = getFeedName("latest", platform, arch);
  const signature = sign(null, Buffer.from(getSignedText(name, release)), createPrivateKey(key));
  await writeFile(
    join(output, name),
    JSON.stringify({ ...release, signature: signature.toString("base64") }, undefined, 2),
  );
};

await using stage = await mkdtempDisposable(join(tmpdir(), "ostrel-package-"));
const root = join(stage.path, productName);
await mkdir(root);
await cp("programs/launcher/ostrel", join(root, "ostrel"));
await copyApplication(join(root, "application"));

const archive = `${manifest.name}-${version}-${platform}-${arch}.tar.xz`;
await mkdir(output, { recursive: true });
execFileSync("tar", ["-cJf", join(output, archive), "-C", stage.path, productName], {
  env: { XZ_OPT: "-6 -T0", ...process.env },
});
console.log(join(output, archive));

if (process.env.OSTREL_UPDATE_KEY) {
  await writeFeed(archive, await readFile(process.env.OSTREL_UPDATE_KEY, "utf8"));
}

/*
 * Tests the way of an experiment from the catalog through verification to the installer, with real
 * Ed25519 keys and SHA-256 digests. `start` plays the makers: it signs the files, answers the
 * window's fetches from memory and replaces the direct installer by one that only notes the paths
 * it was given. What a test finds in `ran` is therefore what would have been let run. One test
 * follows an experiment through install, restart and uninstall, and the others alter the served
 * files or the signed release and expect `ran` to stay empty.
 */
import { expect, it } from "vitest";
import { fetchInjectionToken } from "#core/fetch/contracts.ts";
import { buildSettingInjectionToken } from "#core/platform/contracts.ts";
import { result } from "#core/utilities/results/result.ts";
import {
  extensionStoreInjectionToken,
  installExtensionDirectlyInjectionToken,
} from "#extensions/runtime/contracts.ts";
import { extensionRuntimeMainFeature } from "#extensions/runtime/main/feature.ts";
import { pathExistsInjectable } from "#storage/file-system/contracts.ts";
import { getApplicationStubForTesting } from "#testing/application-stub.ts";
import { getSignedText, type LabFileLabel } from "./contracts.ts";
import { experimentsInCatalogInjectable } from "./page/catalog.tsx";
import { labExperimentCatalogFeature } from "./page/feature.ts";
import { installedExperimentsStateInjectable } from "./page/installing.ts";

const encoder = new TextEncoder();
const toBase64 = (bytes: ArrayBuffer) => new Uint8Array(bytes).toBase64();
/**
 * Gives lowercase hex, the same form that the check compares with and that goes into the signed
 * text.
 */
const getSha256 = async (text: string) =>
  new Uint8Array(await crypto.subtle.digest("SHA-256", encoder.encode(text))).toHex();

const files = { "code.js": "exports.feature = 1;", "manifest.json": '{"name":"rockets"}' };

/** A window, and makers who ship the experiment "rockets" in release "r2". */
const start = async (changes: Readonly<Record<string, string>> = {}, signedRelease = "r2") => {
  const { privateKey, publicKey } = (await crypto.subtle.generateKey("Ed25519", true, [
    "sign",
    "verify",
  ])) as CryptoKeyPair;
  const sign = async (label: LabFileLabel, content: string) => {
    // The catalog below names release "r2" whatever is signed here. With "r1" the digests still
    // match, and only the release tag inside the signed text differs.
    const release = { id: "rockets", releaseTag: signedRelease };
    const text = getSignedText(release, label, await getSha256(content));

    return `${toBase64(await crypto.subtle.sign("Ed25519", privateKey, encoder.encode(text)))}\n`;
  };
  const catalog = {
    rockets: {
      name: "Rockets",
      version: "0.1.0",
      releaseTag: "r2",
      artifact: {
        source: "code.js",
        packageJson: "manifest.json",
        sourceSig: "code.sig",
        packageJsonSig: "manifest.sig",
        sourceSha256: await getSha256(files["code.js"]),
        packageJsonSha256: await getSha256(files["manifest.json"]),
      },
    },
  };
  // The changes come last, so they replace what is served, while the digests in the catalog and
  // the signatures still belong to the unchanged `files`.
  const served: Readonly<Record<string, string>> = {
    ...files,
    "code.sig": await sign("source", files["code.js"]),
    "manifest.sig": await sign("package-json", files["manifest.json"]),
    ...changes,
  };
  const application = getApplicationStubForTesting({
    mainFeatures: [extensionRuntimeMainFeature],
    rendererFeatures: [labExperimentCatalogFeature],
  });
  const { rendererDi: di } = application;
  const ran: string[] = [];
  // The check imports its key as base64 of the SPKI form, so the public half is exported in that
  // form.
  const key = toBase64(await crypto.subtle.exportKey("spki", publicKey));
  di.override(buildSettingInjectionToken, (_di, name) =>
    name === "OSTREL_LAB_PUBLIC_KEY" ? key : "https://lab.test",
  );
  // An address of the catalog gets the JSON. From others the prefix of release "r2" is cut off,
  // which leaves a name such as "code.js" to look up in `served`.
  di.override(fetchInjectionToken, () => async (address) => {
    const content = address.includes("/catalogs/")
      ? JSON.stringify(catalog)
      : served[address.replace("https://lab.test/releases/r2/", "")];

    return content === undefined
      ? result.error(new Error("Not found"))
      : result.ok({
          text: async () => result.ok(content),
          json: async () => result.ok(JSON.parse(content)),
        } as never);
  });
  di.override(installExtensionDirectlyInjectionToken, () => async (packageJsonPath) => {
    ran.push(packageJsonPath);

    return result.ok({ packageJsonPath, packageJson: { name: "rockets", version: "1" }, id: "" });
  });
  await application.startApplication();
  const { value } = di.inject(experimentsInCatalogInjectable);
  // The rows arrive only after the catalog was fetched. That fetch also fills the cache in which
  // the installation looks up "rockets".
  await expect.poll(() => value.get().length).toBe(1);
  const [row] = value.get();

  return { ...application, di, ran, row };
};

it("runs an experiment that the makers have signed, also after a restart, until it is uninstalled", async () => {
  const { di, ran, row, restartApplication } = await start();
  await row?.install();
  expect(row?.status.get()).toEqual({ type: "installed" });
  expect(ran).toHaveLength(1);
  const stores = di.injectMany(extensionStoreInjectionToken);
  expect(await stores[0]?.has(ran[0] ?? "")).toBe(true);
  expect(stores[0]?.isWatched).toBe(false);

  await restartApplication();
  // No row is installed again here, so the second path comes from the installation at application
  // start, which reads the remembered ids.
  await expect.poll(() => ran.length).toBe(2);

  const { value } = di.inject(experimentsInCatalogInjectable);
  await expect.poll(() => value.get().length).toBe(1);
  await value.get()[0]?.uninstall();
  expect([...(await di.inject(installedExperimentsStateInjectable))]).toEqual([]);
  expect(await di.inject(pathExistsInjectable)(ran[0] ?? "")).toBe(false);
});

// The forged signature has 64 bytes, the length of a real Ed25519 signature, so it is refused for
// its content and not for its size.
it.each([
  ["a changed byte", { "code.js": "exports.feature = 2;" }, undefined],
  ["a signature of somebody else", { "code.sig": btoa("x".repeat(64)) }, undefined],
  ["the signature of the other file", { "manifest.sig": "" }, undefined],
  ["files of another release", {}, "r1"],
])("never runs one with %s", async (_what, changes, signedRelease) => {
  const { ran, row } = await start(changes as Readonly<Record<string, string>>, signedRelease);
  await row?.install();

  expect(ran).toEqual([]);
  // The catalog puts a failed attempt back to "not-installed", so the row doesn't keep
  // "security-failed".
  expect(row?.status.get()).toEqual({ type: "not-installed" });
});

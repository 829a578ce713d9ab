/*
 * Brings one kubectl release to a target path. The published checksum is fetched first; then the
 * program is streamed from the mirror in the preferences into a temporary file, which takes the
 * target's place only if its checksum matches. Results are unwrapped along the way, so a failed
 * step throws, and ensureKubectlBinaryInjectable in find-kubectl.ts counts that as a failed
 * attempt.
 */
import {
  getDirnameOfPathInjectionToken,
  getRandomIdInjectionToken,
} from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { fetchInjectionToken } from "#core/fetch/contracts.ts";
import { logInfoInjectionToken } from "#core/logging/contracts.ts";
import { normalizedPlatformInjectable, processArchInjectable } from "#core/platform/contracts.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { downloadMirrorUrlInjectable } from "#settings/user-preferences/contracts.ts";
import { getChecksumInjectionToken } from "#storage/child-processes/contracts.ts";
import {
  closeInjectable,
  ensureDirectoryInjectable,
  openInjectable,
  removeFileIfExistsInjectionToken,
  renameInjectable,
  writeFileAtomicallyInjectionToken,
  writeInjectable,
} from "#storage/file-system/contracts.ts";
import { kubectlBinaryNameInjectionToken } from "../contracts.ts";
import { getPathOfChecksum } from "./check-integrity.ts";

/** Only what its publisher says itself counts, wherever the program comes from. */
const publisher = "https://dl.k8s.io/release";

/**
 * Puts a release in the place of whatever is at the target. Until it is there as a whole, and is what was
 * published, the target stays as it is.
 */
export const downloadKubectlInjectable = make("download-kubectl", (di) => {
  const fetch = di.inject(fetchInjectionToken);
  const logInfo = di.inject(logInfoInjectionToken);
  const mirror = di.inject(downloadMirrorUrlInjectable);
  const platform = di.inject(normalizedPlatformInjectable);
  // Releases are filed under "amd64" where Node says "x64"; other names, such as "arm64", stay as
  // they are.
  const architecture = di.inject(processArchInjectable).replace("x64", "amd64");
  const name = di.inject(kubectlBinaryNameInjectionToken);
  const open = di.inject(openInjectable);
  const write = di.inject(writeInjectable);
  const close = di.inject(closeInjectable);

  const fetchInto = async (address: string, path: string) => {
    const response = unwrapResult(await fetch(address));
    // The flag "wx" refuses a path that already exists, so two downloads can't write into one
    // file. The mode makes the program executable.
    const file = unwrapResult(await open(path, { flags: "wx", mode: 0o755 }));

    try {
      for await (const chunk of response.stream()) {
        unwrapResult(await write(file, chunk));
      }
    } finally {
      await close(file);
    }
  };

  return async (release: string, target: string): Promise<void> => {
    const path = `v${release}/bin/${platform}/${architecture}/${name}`;
    const address = `${mirror.get()}/${path}`;
    // It lies in the target's folder, so the later rename stays within one file system.
    const unfinished = `${target}.${di.inject(getRandomIdInjectionToken)()}`;

    logInfo(`Downloading kubectl ${release} from ${address} to ${target}`);
    const published = unwrapResult(await fetch(`${publisher}/${path}.sha256`));
    // Only the first word counts, which drops a line break or a file name after the sum.
    const [checksum = ""] = unwrapResult(await published.text()).split(/\s/);
    unwrapResult(
      await di.inject(ensureDirectoryInjectable)(di.inject(getDirnameOfPathInjectionToken)(target)),
    );

    try {
      await fetchInto(address, unfinished);

      if ((await di.inject(getChecksumInjectionToken)(unfinished)) !== checksum) {
        throw new Error(`What ${address} gives is not what was published`);
      }

      // The checksum is written before the rename. A stop between the two leaves the old program
      // with a new checksum, but not a new program with an old one.
      unwrapResult(
        await di.inject(writeFileAtomicallyInjectionToken)(getPathOfChecksum(target), checksum),
      );
      unwrapResult(await di.inject(renameInjectable)(unfinished, target));
    } finally {
      // After a successful rename nothing has this name any more; after a failure this clears away
      // the partial file.
      await di.inject(removeFileIfExistsInjectionToken)(unfinished);
    }
  };
});

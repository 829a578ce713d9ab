import { getInjectable, make } from "#core/container/injectable.ts";
import { getTypedSpecifier } from "#core/container/injection-token.ts";
import {
  isLinuxInjectable,
  platformInjectionToken,
  processArchInjectable,
} from "#core/platform/contracts.ts";
import { unwrapResultOrUndefined } from "#core/utilities/results/unwrap-result.ts";
import {
  checkFileIntegrityInjectionToken,
  getChecksumInjectionToken,
} from "#storage/child-processes/contracts.ts";
import {
  bigintStatInjectable,
  readFileAtomicallyInjectionToken,
} from "#storage/file-system/contracts.ts";
import {
  kubectlBinaryChecksumInjectionToken,
  pathToBundledKubectlBinaryInjectionToken,
} from "../contracts.ts";

export const kubectlBinaryKind = getTypedSpecifier<void>()("kubectl");

/** The published digest of a downloaded file lies beside it. */
export const getPathOfChecksum = (path: string) => `${path}.sha256`;

/**
 * The digest of a program. Every run asks for it, and it takes several times as long as what kubectl then does: so it is
 * made anew only for a file that the system has since noted any change of.
 */
export const getChecksumOfProgramInjectable = make("get-checksum-of-kubectl", (di) => {
  const getChecksum = di.inject(getChecksumInjectionToken);
  const stat = di.inject(bigintStatInjectable);
  const known = new Map<string, { readonly state: string; readonly checksum: string }>();

  return async (path: string) => {
    const file = await stat(path);

    if (!file.isOk) {
      return undefined;
    }

    const { dev, ino, size, ctimeMs } = file.value;
    const state = [dev, ino, size, ctimeMs].join();
    const before = known.get(path);

    if (before?.state === state) {
      return before.checksum;
    }

    const checksum = await getChecksum(path);
    known.set(path, { state, checksum });

    return checksum;
  };
});

export const kubectlIntegrityCheckInjectable = getInjectable({
  id: "kubectl-binary-integrity-check",
  injectionToken: checkFileIntegrityInjectionToken.for(kubectlBinaryKind),
  instantiate: (di) => {
    const bundledPath = di.inject(pathToBundledKubectlBinaryInjectionToken);
    const readFile = di.inject(readFileAtomicallyInjectionToken);
    const getChecksum = di.inject(getChecksumOfProgramInjectable);

    const getExpected = async (path: string) => {
      if (path !== bundledPath) {
        return unwrapResultOrUndefined(await readFile(getPathOfChecksum(path)));
      }

      const [checksum] = di.injectMany(
        kubectlBinaryChecksumInjectionToken
          .for(di.inject(platformInjectionToken))
          .for(di.inject(processArchInjectable)),
      );

      return checksum;
    };

    return async (path: string) => {
      // Elsewhere the system itself checks what comes with a signed application.
      if (path === bundledPath && !di.inject(isLinuxInjectable)) {
        return true;
      }

      const expected = await getExpected(path);

      return expected !== undefined && expected === (await getChecksum(path));
    };
  },
});

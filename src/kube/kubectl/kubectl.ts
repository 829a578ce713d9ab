/*
 * Offers the path and the running of a kubectl by version, in whichever process asks. Two shared
 * functions do the work and give a Result; thin wrappers, one instance for each version, pass the
 * version on and turn a failed Result into a thrown error. The name and path of the bundled binary
 * are worked out here as well, the path from the name.
 */
import { pathToBundledBinaryInjectionToken } from "#core/application-paths/contracts.ts";
import { getInjectable, getKeyedSingletonLifecycle, provide } from "#core/container/injectable.ts";
import { getPlatformSpecificBinaryNameInjectable } from "#core/platform/contracts.ts";
import { getSharedFunction } from "#core/shared-functions/contracts.ts";
import type { Result } from "#core/utilities/results/result.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import {
  execKubectlInjectionToken,
  getKubectlBinaryPathInjectionToken,
  type KubectlRequest,
  kubectlBinaryNameInjectionToken,
  pathToBundledKubectlBinaryInjectionToken,
} from "./contracts.ts";

export const kubectlBinaryNameInjectable = provide(kubectlBinaryNameInjectionToken, (di) =>
  di.inject(getPlatformSpecificBinaryNameInjectable)("kubectl"),
);

/**
 * The name is injected rather than written out, so the path has the ending that the platform
 * needs.
 */
export const pathToBundledKubectlBinaryInjectable = provide(
  pathToBundledKubectlBinaryInjectionToken,
  (di) => di.inject(pathToBundledBinaryInjectionToken, di.inject(kubectlBinaryNameInjectionToken)),
);

// Main alone downloads, so that no two processes write the same file.

export const findKubectlInjectable =
  getSharedFunction<(version: string) => Promise<Result<string>>>("find-kubectl");

/**
 * The whole run is shared, not just the search for the binary, so a caller sends its request and
 * gets back the output.
 */
export const runKubectlOfVersionInjectable =
  getSharedFunction<(version: string, request: KubectlRequest) => Promise<Result<string>>>(
    "run-kubectl-of-version",
  );

export const getKubectlBinaryPathInjectable = getInjectable({
  id: "get-kubectl-binary-path",
  injectionToken: getKubectlBinaryPathInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, version: string) => {
    const findKubectl = di.inject(findKubectlInjectable);

    // Only this function is kept for a version, not the path. Each call searches again and so
    // notices a binary that was replaced or removed in the meantime, or a changed setting.
    return async () => unwrapResult(await findKubectl(version));
  },
});

export const execKubectlInjectable = getInjectable({
  id: "exec-kubectl",
  injectionToken: execKubectlInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, version: string) => {
    const runKubectl = di.inject(runKubectlOfVersionInjectable);

    // A caller sees a failed run as a rejected promise, and otherwise gets the plain text.
    return async (request: KubectlRequest) => unwrapResult(await runKubectl(version, request));
  },
});

/*
 * Implements the two shared functions that give the path of kubectl and that run it. Both ask
 * chooseKubectlInjectable first, and both hold a program to its integrity check unless it is the
 * user's own. What they throw reaches the caller as an error result, by way of withTryForResult.
 */
import { environmentVariablesInjectionToken } from "#core/platform/contracts.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import { sendTelemetryEventInjectionToken } from "#core/telemetry/contracts.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import {
  BinaryIntegrityError,
  checkFileIntegrityInjectionToken,
  execFileInjectionToken,
  execFileSecureInjectionToken,
} from "#storage/child-processes/contracts.ts";
import { findKubectlInjectable, runKubectlOfVersionInjectable } from "../kubectl.ts";
import { kubectlBinaryKind } from "./check-integrity.ts";
import { chooseKubectlInjectable } from "./find-kubectl.ts";

export const findKubectlImplementation = implement(findKubectlInjectable, (di) => {
  const choose = di.inject(chooseKubectlInjectable);
  const isIntact = di.inject(checkFileIntegrityInjectionToken.for(kubectlBinaryKind));

  return withTryForResult(async (version: string) => {
    const { path, isUsersOwn } = await choose(version);

    if (!isUsersOwn && !(await isIntact(path))) {
      const [sendTelemetryEvent] = await Promise.all(
        di.injectMany(sendTelemetryEventInjectionToken),
      );
      // Only the first sender is used. Where none is registered the event is left out, and the
      // error below is thrown all the same.
      sendTelemetryEvent?.({
        name: "binary-integrity",
        action: "get-kubectl-binary-path",
        userInteraction: false,
      });

      throw new BinaryIntegrityError(
        `Tried to get kubectl binary path for version "${version}", but integrity check failed.`,
      );
    }

    return path;
  });
});

export const runKubectlOfVersionImplementation = implement(runKubectlOfVersionInjectable, (di) => {
  const choose = di.inject(chooseKubectlInjectable);
  const execFile = di.inject(execFileInjectionToken);
  const execFileSecure = di.inject(execFileSecureInjectionToken)(kubectlBinaryKind);
  const variables = di.inject(environmentVariablesInjectionToken);

  return withTryForResult(async (version, { options, ...others }) => {
    const { path, isUsersOwn } = await choose(version);
    // What the user has made the default of options is for his terminals. It could show an AI tool his secrets.
    const env = { ...(options?.env ?? variables.get()), KUBERC: "off" };
    // An env given by the caller replaces the variables of the process as a whole; the two aren't
    // merged. As env comes after the spread options, and KUBERC last within it, a caller can't set
    // KUBERC otherwise.
    const request = { ...others, filePath: path, options: { ...options, env } };

    // The plain execFile is for the user's own program, which need not equal a published one.
    // Bundled and downloaded ones go through the variant bound to kubectlBinaryKind.
    return isUsersOwn ? unwrapResult(await execFile(request)) : execFileSecure(request, undefined);
  });
});

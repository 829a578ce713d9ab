/*
 * Puts an integrity check before the start of a program. Both injectables take a kind of binary,
 * look up the check for that kind, and return a function that throws a BinaryIntegrityError when
 * the check fails and otherwise hands over to the plain spawn or execFile. Spawning also assembles
 * the environment, while executing unwraps the result.
 */
import { getInjectable } from "#core/container/injectable.ts";
import {
  environmentVariableInjectionToken2,
  environmentVariablesInjectionToken,
} from "#core/platform/contracts.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { unionPATHs } from "#core/utilities/shells/environment.ts";
import {
  BinaryIntegrityError,
  type BinaryKind,
  checkFileIntegrityInjectionToken,
  type ExecFileRequest,
  execFileInjectionToken,
  execFileSecureInjectionToken,
  type SpawnRequest,
  spawnInjectionToken,
  spawnSecureInjectionToken,
} from "./contracts.ts";

export const spawnSecureInjectable = getInjectable({
  id: "spawn-secure",
  injectionToken: spawnSecureInjectionToken,
  instantiate: (di) => {
    const spawn = di.inject(spawnInjectionToken);

    return <CheckOptions>(kind: BinaryKind<CheckOptions>) => {
      const isIntact = di.inject(checkFileIntegrityInjectionToken.for<CheckOptions>(kind));
      // Injected here but read with get() in each call, so a later change of the environment
      // counts.
      const variables = di.inject(environmentVariablesInjectionToken);
      const upperCasePath = di.inject(environmentVariableInjectionToken2, "PATH");
      const path = di.inject(environmentVariableInjectionToken2, "Path");

      return async ({ command, args, options }: SpawnRequest, checkOptions: CheckOptions) => {
        if (!(await isIntact(command, checkOptions))) {
          throw new BinaryIntegrityError(
            `Tried to spawn process for "${command}", but integrity check failed.`,
          );
        }

        // The caller's variables replace those of the process as a whole; they are not merged.
        // PATH is the exception, joined below.
        const env = options?.env ?? variables.get();
        // Folders of the caller go first. Both spellings are read, as Windows commonly writes
        // "Path".
        const PATH = unionPATHs(
          options?.env?.PATH,
          options?.env?.Path,
          upperCasePath.get(),
          path.get(),
        );

        // PATH comes last, so the joined value wins over the one in env.
        return spawn(command, args, { ...options, env: { ...env, PATH } });
      };
    };
  },
});

export const execFileSecureInjectable = getInjectable({
  id: "exec-file-secure",
  injectionToken: execFileSecureInjectionToken,
  instantiate: (di) => {
    const execFile = di.inject(execFileInjectionToken);

    return <CheckOptions>(kind: BinaryKind<CheckOptions>) => {
      const isIntact = di.inject(checkFileIntegrityInjectionToken.for<CheckOptions>(kind));

      return async (request: ExecFileRequest, checkOptions: CheckOptions) => {
        if (!(await isIntact(request.filePath, checkOptions))) {
          throw new BinaryIntegrityError(
            `Tried to exec file "${request.filePath}", but integrity check failed.`,
          );
        }

        // Callers get the output itself here, not a result to look into.
        return unwrapResult(await execFile(request));
      };
    };
  },
});

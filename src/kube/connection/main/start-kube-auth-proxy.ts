/*
 * Starts the bundled proxy program for a cluster, waits until it names its port, and returns what
 * callers need to reach it. Settings and keys go in through the environment and the paths of
 * kubeconfigs through standard input, while the port comes back on standard output and errors
 * become connection updates. The promise of its end drives the cleanup of the reaction, the abort
 * listener and the agent. The caller's signal governs the whole run, and a second one with a time
 * limit only the start.
 */
import { randomBytes } from "node:crypto";
import { Agent } from "node:https";
import { dirname } from "node:path";
import { uniq } from "es-toolkit";
import { comparer, reaction } from "mobx";
import { pathToBundledBinaryInjectionToken } from "#core/application-paths/contracts.ts";
import { getInjectable, getKeyedSingletonLifecycle, provide } from "#core/container/injectable.ts";
import { getTypedSpecifier } from "#core/container/injection-token.ts";
import {
  environmentVariablesInjectionToken,
  getPlatformSpecificBinaryNameInjectable,
} from "#core/platform/contracts.ts";
import { setControlledTimeoutInjectionToken } from "#core/timers/contracts.ts";
import { chainSignal, onAbort, setTimeoutFor } from "#core/utilities/events/abort.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { createServerKey, makeCertificate } from "#desktop/main/pages/server-key.ts";
import {
  type ConnectionUpdate,
  clusterInjectionToken,
  clustersInjectionToken,
} from "#kube/clusters/contracts.ts";
import { clusterHttpsProxyPreferenceInjectionToken } from "#kube/clusters/preferences/contracts.ts";
import {
  type ApiTarget,
  certificateOfKubeAuthProxiesInjectionToken,
} from "#kube/internal-proxy/main/contracts.ts";
import { waitForShellEnvironmentInjectionToken } from "#settings/login-shell/contracts.ts";
import {
  getCheckOfShippedProgram,
  getPortFromStreamInjectionToken,
  spawnSecureInjectionToken,
} from "#storage/child-processes/contracts.ts";
import { ostrelK8sProxyBinaryChecksumInjectionToken } from "./contracts.ts";
import { tellConnectionUpdateInjectable } from "./updates.ts";
import { privateFolderForKubeconfigsInjectable } from "./write-kubeconfig.ts";

const programName = "ostrel-k8s-proxy";
const programKind = getTypedSpecifier<void>()(programName);
/**
 * In milliseconds, counted from when the program has been spawned. The wait for the shell's
 * environment comes before and isn't included.
 */
const longestStart = 15_000;

export const checkOfKubeAuthProxyInjectable = getCheckOfShippedProgram(
  programKind,
  ostrelK8sProxyBinaryChecksumInjectionToken,
);

export const certificateOfKubeAuthProxiesInjectable = provide(
  certificateOfKubeAuthProxiesInjectionToken,
  () => makeCertificate(createServerKey(), programName),
);

export type KubeAuthProxy = {
  readonly target: ApiTarget;
  /**
   * Resolves however the program ends, and doesn't reject. The agent of the target is destroyed
   * then, so the target is of use only until that moment.
   */
  readonly ended: Promise<void>;
};

/** Starts the program, which then runs until the signal aborts. */
export const startKubeAuthProxyInjectable = getInjectable({
  id: "start-kube-auth-proxy",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const cluster = di.inject(clusterInjectionToken, clusterId);
    const clusters = di.inject(clustersInjectionToken);
    const httpsProxy = di.inject(clusterHttpsProxyPreferenceInjectionToken, clusterId);
    const environment = di.inject(environmentVariablesInjectionToken);
    const spawn = di.inject(spawnSecureInjectionToken)(programKind);
    const getPortFromStream = di.inject(getPortFromStreamInjectionToken);
    const setControlledTimeout = di.inject(setControlledTimeoutInjectionToken);
    const getPrivateFolder = di.inject(privateFolderForKubeconfigsInjectable);
    const tell = di.inject(tellConnectionUpdateInjectable, clusterId);
    const command = di.inject(
      pathToBundledBinaryInjectionToken,
      di.inject(getPlatformSpecificBinaryNameInjectable)(programName),
    );

    return async (signal: AbortSignal): Promise<KubeAuthProxy> => {
      // Taken once for this run: another path or context reaches the program only at the next
      // start.
      const kubeconfig = cluster.get();

      if (!kubeconfig) {
        throw new Error(`Missing cluster with id="${clusterId}"`);
      }

      // A kubeconfig may log in by a program that only the user's shell finds.
      await di.inject(waitForShellEnvironmentInjectionToken)();

      const { key, cert } = await di.inject(certificateOfKubeAuthProxiesInjectionToken);
      // New at each start: 8 random bytes make 16 hexadecimal digits after the slash. The program
      // and the callers must agree on it, so it goes both into API_PREFIX and into the target.
      const prefix = `/${randomBytes(8).toString("hex")}`;

      // Later variables replace earlier ones of the same name, so the names set here win over the
      // shell's environment. Without a proxy preference nothing is spread, and an HTTPS_PROXY from
      // the environment stays in force.
      const program = await spawn({
        command,
        options: {
          cwd: dirname(kubeconfig.kubeConfigPath),
          env: {
            ...environment.get(),
            ...(httpsProxy.get() && { HTTPS_PROXY: httpsProxy.get() }),
            KUBECONFIG: kubeconfig.kubeConfigPath,
            KUBECONFIG_CONTEXT: kubeconfig.contextName,
            API_PREFIX: prefix,
            PROXY_KEY: key,
            PROXY_CERT: cert,
            FOLDER_FOR_LOCKS: unwrapResult(await getPrivateFolder()),
          },
        },
      });
      // Both events below resolve it, because a program that could not be started may give "error"
      // without "exit". If both come, the second call does nothing.
      const { promise: ended, resolve: end } = Promise.withResolvers<void>();
      program.on("error", ({ message }) => {
        tell("error", message);
        end();
      });
      program.on("exit", (code) => {
        tell(...describeEnd(code));
        end();
      });
      program.stderr?.on("data", (chunk) => tell("error", new TextDecoder().decode(chunk).trim()));
      // The call to onAbort happens now, and what it returns runs once the program has ended. The
      // reaction below is tied to the end in the same way, by its disposer.
      void ended.then(onAbort(signal, () => program.kill()));
      // Writing to a program that has just ended makes the stream emit an error, which Node throws
      // as uncaught if nobody listens. The reaction below writes at once and whenever the list of
      // paths differs.
      program.stdin?.on("error", noop);
      // A login that it renews may stand in several.
      void ended.then(
        reaction(
          () => uniq(clusters.get().map(([, { kubeConfigPath }]) => kubeConfigPath)),
          (kubeconfigs) => program.stdin?.write(`${JSON.stringify(kubeconfigs)}\n`),
          { equals: comparer.structural, fireImmediately: true },
        ),
      );

      // Aborts with the caller's signal or when the time is up, but not the other way round: the
      // time limit ends the wait for the port, and doesn't abort the signal that the whole run
      // depends on.
      const waiting = new AbortController();
      chainSignal(waiting, signal);
      setTimeoutFor({ setControlledTimeout })(waiting, longestStart);

      try {
        const port = unwrapResult(
          await getPortFromStream({
            stream: program.stdout as NonNullable<typeof program.stdout>,
            lineRegex: /^Listening on (?<address>\S+)/m,
            signal: waiting.signal,
          }),
        );
        // Takes only the certificate that the program was given as its authority, in place of the
        // usual ones. Connections are kept open for further requests, so they must be destroyed
        // when the program ends.
        const agent = new Agent({ ca: cert, keepAlive: true });
        void ended.then(() => agent.destroy());

        return { target: { port, prefix, agent }, ended };
      } catch (error) {
        // A program that named no port must not go on running. Waiting for its end lets its last
        // update be told before the caller learns of the failure.
        program.kill();
        await ended;
        // Must come before the look at waiting, which the caller's abort has aborted too.
        // Otherwise a cancelled start would be reported as one that took too long.
        signal.throwIfAborted();

        throw waiting.signal.aborted
          ? new Error(`${programName} did not start within ${longestStart / 1_000} s`)
          : error;
      } finally {
        // Also after a good start, when the time limit has no more use. The catch above has to
        // read waiting before this line, since from here on it counts as aborted.
        waiting.abort();
      }
    };
  },
});

/**
 * The code is null when a signal ended the program, as kill() does, and that is told like code 0.
 * Code 1 gives the error "proxy exited with code: 1".
 */
const describeEnd = (code: number | null): [ConnectionUpdate["level"], string] =>
  code ? ["error", `proxy exited with code: ${code}`] : ["info", "proxy exited successfully"];

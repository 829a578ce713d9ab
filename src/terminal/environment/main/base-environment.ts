/*
 * Builds the environment variables of a cluster's shells from those of the login shell, or from
 * the application's own when the login shell gives none. The given folders, the cluster's proxy
 * and facts about the application are put on top. Each call starts a new build, but hands out an
 * earlier result for the same shell and folders if there is one, so a changed login profile shows
 * in a later call. KUBECONFIG is taken out in whatever case it is written, as the caller adds its
 * own.
 */
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import {
  applicationVersionInjectionToken,
  appNameInjectable,
  type EnvironmentVariables,
  environmentVariablesInjectionToken,
  isWindowsInjectionToken,
} from "#core/platform/contracts.ts";
import { clearAgentSessionEnvVars } from "#core/utilities/shells/environment.ts";
import { clusterHttpsProxyPreferenceInjectionToken } from "#kube/clusters/preferences/contracts.ts";
import {
  computeShellEnvironmentInjectable,
  userShellInjectionToken,
} from "#settings/login-shell/contracts.ts";
import { getClusterShellBaseEnvInjectionToken } from "./contracts.ts";

export const getClusterShellBaseEnvInjectable = getInjectable({
  id: "get-cluster-shell-base-env",
  injectionToken: getClusterShellBaseEnvInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const userShell = di.inject(userShellInjectionToken);
    const computeShellEnvironment = di.inject(computeShellEnvironmentInjectable);
    const ownVariables = di.inject(environmentVariablesInjectionToken);
    const httpsProxy = di.inject(clusterHttpsProxyPreferenceInjectionToken, clusterId);
    const isWindows = di.inject(isWindowsInjectionToken);
    const delimiter = isWindows ? ";" : ":";
    // Holds the latest finished build for each pair of shell and first folders. The lifecycle is
    // keyed by cluster id, so clusters don't share it.
    const built = new Map<string, EnvironmentVariables>();

    const build = async (shell: string, firstPath: string): Promise<EnvironmentVariables> => {
      const login = await computeShellEnvironment(shell);
      const given = (login.isOk && login.value) || ownVariables.get();
      const {
        DEBUG: _,
        PATH,
        Path,
        WSLENV,
        NO_PROXY,
        ...others
      } = Object.fromEntries(
        Object.entries(clearAgentSessionEnvVars(given)).filter(
          ([name]) => name.toUpperCase() !== "KUBECONFIG",
        ),
      ) as Record<string, string>;
      // Collapses runs of the delimiter, which empty entries leave behind: where it is a colon,
      // /a::/b becomes /a:/b. Runs of the other character stay as they are.
      const path = [firstPath, PATH, Path]
        .filter(Boolean)
        .join(delimiter)
        .replace(/([:;])\1+/g, (run, character) => (character === delimiter ? character : run));

      // Later keys win, so what is set here replaces the login shell's value of the same name.
      // Without a proxy preference nothing is spread, and an HTTPS_PROXY of the login shell stays.
      // WSLENV is joined by colons on Windows too, as its format asks.
      return {
        ...others,
        PATH: path,
        PTYSHELL: shell,
        PTYPID: String(process.pid),
        TERM_PROGRAM: di.inject(appNameInjectable),
        TERM_PROGRAM_VERSION: di.inject(applicationVersionInjectionToken),
        ...(httpsProxy.get() && { HTTPS_PROXY: httpsProxy.get() as string }),
        NO_PROXY: ["localhost", "127.0.0.1", NO_PROXY].filter(Boolean).join(","),
        ...(isWindows && {
          Path: path,
          OSTREL_SESSION: "true",
          WSLENV: [WSLENV, "KUBECONFIG/up:OSTREL_SESSION/u"].filter(Boolean).join(":"),
        }),
      };
    };

    return async (firstFolders) => {
      const shell = userShell.get();
      const firstPath = firstFolders.filter(Boolean).join(delimiter);
      const key = JSON.stringify([shell, firstPath]);
      const building = build(shell, firstPath).then((environment) => {
        built.set(key, environment);

        return environment;
      });

      // The build just started can't have stored its result yet, so the map can only give that of
      // an earlier call. Without one the caller waits.
      return built.get(key) ?? building;
    };
  },
});

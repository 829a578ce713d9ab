import type { WebSocket } from "ws";
import { directoryForBinariesInjectionToken } from "#core/application-paths/contracts.ts";
import { make } from "#core/container/injectable.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import { shellHasEndedCode } from "../channels.ts";
import type { ResourceShellArgs } from "../targets.ts";
import { ensureShellKubectlInjectable } from "./ensure-kubectl.ts";
import { prepareNodeShellInjectable } from "./node-shell/prepare-node-shell.ts";
import { buildPodShellArgsInjectable } from "./pod-shell-args.ts";
import { createShellSessionInjectable } from "./shell-session.ts";

/** Opens a shell in a container, or on a node. */
export const openResourceShellSessionInjectable = make("open-resource-shell-session", (di) => {
  const createSession = di.inject(createShellSessionInjectable);

  return async ({
    clusterId,
    websocket,
    tabId,
    resourceShellArgs,
    isAskedFor,
  }: {
    readonly clusterId: string;
    readonly websocket: WebSocket;
    readonly tabId: string;
    readonly resourceShellArgs: ResourceShellArgs;
    /** Whether the user has just asked for a shell, and not only left its tab open. */
    readonly isAskedFor: boolean;
  }) => {
    const ensuredKubectl = await di.inject(ensureShellKubectlInjectable)(clusterId);
    const binariesFolder = await di.inject(directoryForBinariesInjectionToken);
    const session = createSession({
      shellType: resourceShellArgs.kind,
      clusterId,
      websocket,
      dockTabId: tabId,
      ensuredKubectl,
      getPathEntries: () => [binariesFolder],
    });

    if (session.resumeShellProcess()) {
      return;
    }

    const openShellProcessWithEnv = async (
      args: readonly string[],
      options?: { readonly disposeWithProcess: Disposer },
    ) => {
      const environment = {
        ...(await session.getCachedShellEnv()),
        ...(await session.getNonCachedShellEnv()),
      };
      await session.openShellProcess(ensuredKubectl.pathToKubectl, args, environment, options);
    };

    if (resourceShellArgs.kind === "pod") {
      const args = await di.inject(buildPodShellArgsInjectable, clusterId)(resourceShellArgs);
      await openShellProcessWithEnv(args);
      return;
    }

    // On a cluster in use, no privileged pod comes by itself.
    if (!isAskedFor) {
      session.exit(shellHasEndedCode);
      return;
    }

    const preparing = new AbortController();
    const abortPreparation = () => preparing.abort();
    websocket.once("close", abortPreparation);

    if (websocket.readyState !== websocket.OPEN) {
      abortPreparation();
    }

    const { connectArgs, removePod } = await di
      .inject(
        prepareNodeShellInjectable,
        clusterId,
      )({
        nodeName: resourceShellArgs.nodeName,
        write: session.write,
        signal: preparing.signal,
      })
      .finally(() => websocket.off("close", abortPreparation));

    try {
      await openShellProcessWithEnv(connectArgs, { disposeWithProcess: removePod });
    } catch (error) {
      await removePod();
      throw error;
    }
  };
});

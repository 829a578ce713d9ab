/*
 * Supplies the text about the cluster that goes along with messages to the model. Two
 * contributions share one token: the first describes the cluster and its kubeconfig paths, the
 * second gathers what other parts of the program contribute. Both are kept per cluster but return
 * a function, so the text is built anew on each call. Both also tolerate partial failure, leaving
 * out what couldn't be had.
 */
import {
  aiContextInjectionToken,
  clusterAiChatImplicitMessageContextInjectionToken,
} from "#core/ai-chat/contracts.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { asNonReactive } from "#core/utilities/reactive/reactive.ts";
import { unwrapResultOrUndefined } from "#core/utilities/results/unwrap-result.ts";
import { clusterDisplayNameInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import { ensureKubeconfigFileInjectionToken } from "#kube/clusters/connecting/contracts.ts";
import { clusterInjectionToken } from "#kube/clusters/contracts.ts";

/** A message doesn't wait longer for the way to its cluster. */
const timeout = 5_000;

/**
 * Instances are keyed by the cluster's id, and the second injectable has the same key although it
 * doesn't use it.
 */
const lifecycle = getKeyedSingletonLifecycle<string>();

/** The cluster, as each message tells the model of it. Skills and links need its id, and commands the paths. */
export const clusterOfMessagesInjectable = getInjectable({
  id: "cluster-of-ai-chat-messages",
  injectionToken: clusterAiChatImplicitMessageContextInjectionToken,
  lifecycle,
  instantiate: (di, clusterId) => async () => {
    const ensureKubeconfigFile = di.inject(ensureKubeconfigFileInjectionToken, clusterId);
    const name = asNonReactive(di.inject(clusterDisplayNameInjectionToken, clusterId));
    const context = asNonReactive(di.inject(clusterInjectionToken, clusterId));
    // The signal aborts after 5,000 ms. An error result becomes undefined, so the text then lacks
    // the line with the managed path and the message still goes out.
    const managedPath = unwrapResultOrUndefined(
      await ensureKubeconfigFile({ signal: AbortSignal.timeout(timeout) }),
    );

    // Missing lines are filtered out before joining, so they leave no blank ones. With neither a
    // managed path nor a context, the first line alone remains, and a cluster without a display
    // name is called by its id.
    return [
      `The user asks about the Kubernetes cluster "${name ?? clusterId}". Its Ostrel clusterId is "${clusterId}".`,
      managedPath && `Ostrel-managed kubeconfig path, for cluster operations: ${managedPath}`,
      context &&
        `The user's persistent kubeconfig path, for changes of the kubeconfig file: ${context.kubeConfigPath} (context "${context.contextName}")`,
    ]
      .filter(Boolean)
      .join("\n");
  },
});

export const contributedContextsOfMessagesInjectable = getInjectable({
  id: "contributed-contexts-of-ai-chat-messages",
  injectionToken: clusterAiChatImplicitMessageContextInjectionToken,
  lifecycle,
  instantiate: (di) => async () => {
    // All contributions start together, and the slowest one sets the waiting time. Results keep
    // the order of injection, not of finishing. Of three that give a text, an empty string and a
    // rejection, just the first ends up in the result.
    const outcomes = await Promise.allSettled(
      di.injectMany(aiContextInjectionToken).map(({ getContextText }) => getContextText()),
    );

    // What one cloud can't tell now doesn't keep the others from it.
    return outcomes
      .flatMap((outcome) => (outcome.status === "fulfilled" && outcome.value) || [])
      .join("\n\n");
  },
});

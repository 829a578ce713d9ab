import { isEqual, uniqBy } from "es-toolkit";
import { runInAction } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { messageChannelSenderForInjectionToken } from "#core/messaging/contracts.ts";
import { replaceObservableSet } from "#core/utilities/reactive/observable-set.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { isString } from "#core/utilities/values/guards.ts";
import { readLimitedText } from "#kube/api/read-answer.ts";
import {
  clusterAllowedNamespacesInjectionToken,
  clusterInjectionToken,
  clusterIsAdminInjectionToken,
  clusterIsGlobalWatchEnabledInjectionToken,
  clusterKnownResourcesInjectionToken,
  clusterListNamespaceForbiddenChannel,
  clusterResourcesToShowInjectionToken,
} from "#kube/clusters/contracts.ts";
import { clusterAccessibleNamespacesPreferencesInjectionToken } from "#kube/clusters/preferences/contracts.ts";
import { type ApiResource, discoverApiResourcesInjectionToken } from "#kube/discovery/contracts.ts";
import { fetchFromClusterInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { loadValidatedConfigFromFileInjectionToken } from "#kube/kubeconfigs/contracts.ts";
import { createAccessReviews } from "./access-reviews.ts";
import { fetchJsonInjectable } from "./fetch-json.ts";

type NamespaceList = {
  readonly items: readonly { readonly metadata: { readonly name: string } }[] | null;
};

/** Of who has rights of his own in each of very many namespaces, only those in the first are looked at. */
const mostNamespacesToAskAbout = 20;

/** "/api/pods", "/apis/apps/deployments" */
const toApiString = ({ servedIn, resource }: ApiResource) =>
  servedIn.includes("/") ? `/apis/${servedIn.split("/")[0]}/${resource}` : `/api/${resource}`;

/** The namespaces that the user has access to, as far as anybody can tell. */
export const findAllowedNamespacesInjectable = getInjectable({
  id: "find-allowed-namespaces",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const fetchFromCluster = di.inject(fetchFromClusterInjectionToken, clusterId);
    const known = di.inject(clusterAllowedNamespacesInjectionToken, clusterId);
    const cluster = di.inject(clusterInjectionToken, clusterId);
    const loadConfig = di.inject(loadValidatedConfigFromFileInjectionToken);
    const chosen = di.inject(clusterAccessibleNamespacesPreferencesInjectionToken, clusterId);
    const tellThatListIsForbidden = di.inject(messageChannelSenderForInjectionToken)(
      clusterListNamespaceForbiddenChannel,
    );

    return async (signal: AbortSignal): Promise<readonly string[]> => {
      if (chosen.size > 0) {
        return [...chosen];
      }

      const path = "/api/v1/namespaces";
      const answer = await fetchFromCluster(path, { signal });

      if (answer.ok) {
        const { items } = JSON.parse(await readLimitedText(answer, path)) as NamespaceList;

        return (items ?? []).map(({ metadata }) => metadata.name);
      }

      if (answer.status !== 403) {
        throw new Error(`The cluster answered with ${answer.status} when asked for its namespaces`);
      }

      if (!known.get()) {
        tellThatListIsForbidden(clusterId);
      }

      const { kubeConfigPath = "", contextName = "" } = cluster.get() ?? {};
      const config = unwrapResult(await loadConfig(kubeConfigPath, contextName, { signal }));
      const { namespace } = config.context.context;

      return [isString(namespace) && namespace ? namespace : "default"];
    };
  },
});

/** Finds out what a cluster serves, and what of it the user may see. Rejects when that fails. */
export const refreshAccessibilityInjectable = getInjectable({
  id: "refresh-cluster-accessibility",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const fetchJson = di.inject(fetchJsonInjectable, clusterId);
    const discover = di.inject(discoverApiResourcesInjectionToken, clusterId);
    const findAllowedNamespaces = di.inject(findAllowedNamespacesInjectable, clusterId);
    const allowedNamespaces = di.inject(clusterAllowedNamespacesInjectionToken, clusterId);
    const knownResources = di.inject(clusterKnownResourcesInjectionToken, clusterId);
    const resourcesToShow = di.inject(clusterResourcesToShowInjectionToken, clusterId);
    const isAdmin = di.inject(clusterIsAdminInjectionToken, clusterId);
    const isGlobalWatchEnabled = di.inject(clusterIsGlobalWatchEnabledInjectionToken, clusterId);

    const findServed = async () => {
      const all = unwrapResult(await discover({ isFresh: true }));

      // Most kinds are served in several versions.
      return uniqBy(
        all.filter(({ subResource }) => !subResource),
        toApiString,
      );
    };

    return async (signal: AbortSignal): Promise<void> => {
      const { isAllowed, selectListable } = createAccessReviews(fetchJson, signal);
      const everything = { group: "*", resource: "*" };

      const [served, namespaces, mayDoAll, mayListAll, mayWatchAll] = await Promise.all([
        findServed(),
        findAllowedNamespaces(signal),
        isAllowed({ verb: "*", ...everything }),
        isAllowed({ verb: "list", ...everything }),
        isAllowed({ verb: "watch", ...everything }),
      ]);

      const findVisible = async () => {
        const lists = await Promise.all(
          namespaces
            .slice(0, mostNamespacesToAskAbout)
            .map((namespace) => selectListable(served, namespace)),
        );
        const visible = new Set(lists.flat());

        return served.filter((each) => visible.has(each));
      };

      const visible = mayListAll ? served : await findVisible();
      signal.throwIfAborted();

      runInAction(() => {
        if (!isEqual(allowedNamespaces.get(), namespaces)) {
          allowedNamespaces.set(namespaces);
        }

        replaceObservableSet(resourcesToShow, visible.map(toApiString));
        replaceObservableSet(knownResources, served.map(toApiString));
        isAdmin.set(mayDoAll);
        isGlobalWatchEnabled.set(mayWatchAll);
      });
    };
  },
});

/*
 * Gives tests what a store needs without a cluster: an API object, dependencies with fixed
 * answers, and the parser of image names from the registry feature. A test builds a store from the
 * first two and then calls fill, which writes straight into the store's state instead of loading.
 */
import { computed, runInAction } from "mobx";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { parseImageNameInjectionToken } from "#dashboards/registries/contracts.ts";
import { registryFeature } from "#dashboards/registries/feature.ts";
import { KubeApi } from "#kube/api/kube-api.ts";
import type { KubeObject, KubeObjectConstructor } from "#kube/api/kube-object.ts";
import { createKubeApiURL, parseKubeApi } from "#kube/api/paths.ts";
import type { BaseKubeObjectStore } from "#kube/stores/base-store.ts";
import { substitute } from "#testing/overrides.ts";

export const getTestApi = <SomeObject extends KubeObject>(
  objectConstructor: KubeObjectConstructor<SomeObject>,
) =>
  new KubeApi<SomeObject>(
    {
      logError: noop,
      logInfo: noop,
      logWarn: noop,
      // What is to run after the timeout is never called, so no test waits for one or is disturbed
      // by it.
      setControlledTimeout: () => noop,
      maybeKubeApi: {} as never,
    },
    { objectConstructor },
  );

export const storeDependencies = {
  clusterId: "some-cluster",
  logDebug: noop,
  logInfo: noop,
  logWarning: noop,
  logError: noop,
  setTimer: () => noop,
  mayList: () => true,
  selectedNamespaces: computed((): readonly string[] => ["shop", "data"]),
  isLoadingAll: () => true,
};

/** Puts objects into a store, as if they had been loaded. */
export const fill = <SomeObject extends KubeObject>(
  store: BaseKubeObjectStore<SomeObject>,
  ...documents: readonly {
    readonly metadata: { readonly name: string; readonly namespace?: string };
  }[]
) => {
  const { objectConstructor, apiBase } = store.api;
  // A base path that cannot be parsed leaves the version and the resource empty instead of
  // throwing.
  const {
    apiVersionWithGroup: apiVersion = "",
    resource = "",
    apiPrefix,
  } = parseKubeApi(apiBase) ?? {};

  // One action, so that observers never see the new items while isLoaded still has its old value.
  runInAction(() => {
    // Drops what an earlier call put in: a test has to pass all objects of a store at once.
    store.itemsState.replace(
      documents.map((document) => {
        const selfLink = createKubeApiURL({
          apiPrefix,
          apiVersion,
          resource,
          ...document.metadata,
        });

        // The order of the spreads matters: a document may bring a uid of its own, but its
        // selfLink is always the path under which it is stored.
        return [
          selfLink,
          new objectConstructor({
            ...document,
            metadata: { uid: selfLink, ...document.metadata, selfLink },
          }),
        ] as const;
      }),
    );
    store.isLoaded = true;
  });
};

export const getTestParser = () => {
  // A container for each call, so that nothing is shared between tests. The warning logger is
  // replaced before the parser is injected.
  const di = createContainer("window");
  registerFeature(di, registryFeature);
  substitute(di, logWarningInjectionToken, noop);

  return di.inject(parseImageNameInjectionToken);
};

import { mapValues } from "es-toolkit";
import type { IComputedValue } from "mobx";
import type { Alias, FactoryFor } from "#core/container/alias.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import type { KubeApi } from "#kube/api/kube-api.ts";
import { configMapApiInjectionToken } from "#kube/kinds/config-map/config-map.ts";
import { endpointsApiInjectionToken } from "#kube/kinds/endpoints/endpoints.ts";
import { ingressApiInjectionToken } from "#kube/kinds/ingress/ingress.ts";
import { persistentVolumeApiInjectionToken } from "#kube/kinds/persistent-volume/persistent-volume.ts";
import { persistentVolumeClaimApiInjectionToken } from "#kube/kinds/persistent-volume-claim/persistent-volume-claim.ts";
import { replicaSetApiInjectionToken } from "#kube/kinds/replica-set/replica-set.ts";
import { secretApiInjectionToken } from "#kube/kinds/secret/secret.ts";
import { serviceApiInjectionToken } from "#kube/kinds/service/service.ts";
import { serviceAccountApiInjectionToken } from "#kube/kinds/service-account/service-account.ts";
import { storageClassApiInjectionToken } from "#kube/kinds/storage-class/storage-class.ts";
import { storeDependenciesInjectable } from "#kube/stores/store-dependencies.ts";
import { declareAction } from "../declare-action.ts";
import type { Application } from "./application.ts";

const apiTokens = {
  ingresses: ingressApiInjectionToken,
  services: serviceApiInjectionToken,
  endpoints: endpointsApiInjectionToken,
  replicaSets: replicaSetApiInjectionToken,
  secrets: secretApiInjectionToken,
  configMaps: configMapApiInjectionToken,
  claims: persistentVolumeClaimApiInjectionToken,
  volumes: persistentVolumeApiInjectionToken,
  storageClasses: storageClassApiInjectionToken,
  serviceAccounts: serviceAccountApiInjectionToken,
};

type Tokens = typeof apiTokens;

type ObjectOf<Api> = Api extends KubeApi<infer SomeObject> ? SomeObject : never;

/** The other objects in a cluster that carry the labels of an application. */
export type RelatedResources = {
  readonly [Name in keyof Tokens]: readonly ObjectOf<ReturnType<FactoryFor<Tokens[Name]>>>[];
};

const none = mapValues(apiTokens, () => []) as RelatedResources;

const getSelector = (application: Application): string => {
  const instance = application.getInstance();
  const manager = application.getManagedBy();

  return [
    instance
      ? `app.kubernetes.io/instance=${instance}`
      : `app.kubernetes.io/name=${application.getApplication()}`,
    ...(manager ? [`app.kubernetes.io/managed-by=${manager}`] : []),
  ].join();
};

/** Gives them as a value that is empty at first. They are listed once for each value. */
export const relatedResources = declareAction("related-resources", (di, clusterId) => {
  const { mayList } = di.inject(storeDependenciesInjectable, clusterId);
  const apis = Object.entries(apiTokens).map(
    ([name, token]) =>
      [name, di.inject(token as Alias<(id: string) => KubeApi>, clusterId)] as const,
  );

  return (application: Application): IComputedValue<RelatedResources> => {
    const listAll = async () => {
      const labelSelector = getSelector(application);
      const namespace = application.getNs();

      const lists = apis.map(async ([name, api]) => {
        // Few may see the secrets of a namespace. They shall see the rest.
        if (!mayList(api)) {
          return [name, []];
        }

        const listed = await api.listV2({ namespace, query: [["labelSelector", labelSelector]] });

        return [name, listed.isOk ? listed.value : []];
      });

      return Object.fromEntries(await Promise.all(lists)) as RelatedResources;
    };

    return asyncComputed({ getValueFromObservedPromise: listAll, valueWhenPending: none }).value;
  };
});

export const relatedResourcesInjectionToken = relatedResources.injectionToken;

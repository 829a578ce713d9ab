/*
 * Wires the stores of the security dashboard to their dependencies, one of each per cluster.
 * Stores that follow others wait for them: overviews and manifests need the store of images, and
 * manifest lists need that of manifests as well. These waits must never form a circle, or none of
 * the stores in it could be finished. The stores of images, overviews, configuration audits and
 * rights go through declareNamespacedKind, while the manifest stores use the local declareStore.
 * What a registry has to answer is asked over channels, through functions that the stores receive
 * as dependencies.
 */
import { kebabCase } from "es-toolkit";
import { computed } from "mobx";
import { getInjectableBunch } from "#core/container/bunch.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import type { InjectionToken } from "#core/container/injection-token.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import {
  type RequestChannel,
  requestFromChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import {
  getImageHistoryChannel,
  getManifestChannel,
  getManifestListChannel,
  getRegistryVulnerabilitiesChannel,
  parseImageNameInjectionToken,
  type RegistryRequest,
} from "#dashboards/registries/contracts.ts";
import { clusterKnownResourcesInjectionToken } from "#kube/clusters/contracts.ts";
import { createKubeApiForClusterInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { declareApi, declareNamespacedKind } from "#kube/kinds/declare-kind.ts";
import { nodeStoreInjectionToken } from "#kube/kinds/node/node.ts";
import { podStoreInjectionToken } from "#kube/kinds/pod/pod.ts";
import { secretStoreInjectionToken } from "#kube/kinds/secret/secret.ts";
import {
  kubeObjectStoreInjectionToken,
  kubeObjectStoreLifecycle,
  type StoreParameter,
  subscribeStoresInjectionToken,
} from "#kube/stores/contracts.ts";
import { storeDependenciesInjectable } from "#kube/stores/store-dependencies.ts";
import { detectTrivyOperatorInjectionToken } from "./contracts.ts";
import {
  OciImageManifest,
  OciImageManifestList,
  OciImageManifestListStore,
  OciImageManifestStore,
} from "./image-manifests.ts";
import { getLocalRegistryServiceInjectable } from "./local-registry.ts";
import { OciImage } from "./oci-image.ts";
import { OciImageStore } from "./oci-image-store.ts";
import { Overview, OverviewStore } from "./overview.ts";
import { RegistryVulnerability, RegistryVulnerabilityStore } from "./registry-vulnerabilities.ts";
import {
  operatorClusterRbacAssessmentStoreInjectable,
  operatorConfigAuditStoreInjectable,
  operatorExposedSecretStoreInjectable,
  operatorRbacAssessmentStoreInjectable,
  operatorVulnerabilityStoreInjectable,
} from "./report-stores.ts";
import { RoleStore, TrivyResourceBaseStore } from "./trivy-resource-stores.ts";
import { ConfigAudit, createConfigAudit, RbacAssessment } from "./trivy-resources.ts";

export const detectTrivyOperatorInjectable = getInjectable({
  id: "detect-trivy-operator",
  injectionToken: detectTrivyOperatorInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  // One computed for each cluster id, shared by all stores of that cluster that ask for the
  // operator.
  instantiate: (di, clusterId: string) => {
    const known = di.inject(clusterKnownResourcesInjectionToken, clusterId);

    // Looks the resource up whenever the computed is evaluated, not once at creation, so that the
    // answer need not be settled when a store is built. The vulnerability reports stand for the
    // whole operator: its other kinds are not looked for.
    return computed(() => known.has("/apis/aquasecurity.github.io/vulnerabilityreports"));
  },
});

/**
 * Binds a channel, so that a store calls a plain function and knows nothing of messaging. The
 * arguments are gathered into the one tuple that the channel carries: a call with (a, b) sends [a,
 * b]. The requesting function is injected at each call, not when the store is built.
 */
const askRegistryFor =
  <Answer>(di: Di, channel: RequestChannel<RegistryRequest, Answer>) =>
  (...request: RegistryRequest): Promise<Answer> =>
    di.inject(requestFromChannelInjectionToken)(channel, request);

export const registryVulnerabilityStoreInjectable = getInjectable({
  id: "registry-vulnerability-store",
  lifecycle: kubeObjectStoreLifecycle,
  // Waits for nothing and so gives the store itself, not a promise, which is why the store of
  // images injects it without await.
  instantiate: (di, { clusterId }: StoreParameter) =>
    new RegistryVulnerabilityStore(
      {
        ...di.inject(storeDependenciesInjectable, clusterId),
        getRegistryVulnerabilities: askRegistryFor(di, getRegistryVulnerabilitiesChannel),
      },
      di.inject(createKubeApiForClusterInjectionToken)(clusterId, RegistryVulnerability),
    ),
});

/**
 * What all stores that follow the operator's reports need. The reactive itself is passed on, not
 * its present value, so that a store can react when the answer changes.
 */
const getCommonDependencies = async (di: Di, clusterId: string) => ({
  hasOperator: di.inject(detectTrivyOperatorInjectionToken, clusterId),
  subscribeStores: await di.inject(subscribeStoresInjectionToken, { clusterId }),
});

/**
 * The root of the other stores here: overviews, manifests and manifest lists all wait for it. It
 * must therefore not depend on any of them. Its findings can come from the operator's reports or
 * from the registry, so it gets a store for each.
 */
export const ociImages = declareNamespacedKind(OciImage, {
  createStore: async (dependencies, api, di) => {
    const { clusterId } = dependencies;

    return new OciImageStore(
      {
        ...dependencies,
        ...(await getCommonDependencies(di, clusterId)),
        podStore: await di.inject(podStoreInjectionToken, { clusterId }),
        nodeStore: di.inject(nodeStoreInjectionToken, { clusterId }),
        secretStore: await di.inject(secretStoreInjectionToken, { clusterId }),
        trivyOperatorStore: await di.inject(operatorVulnerabilityStoreInjectable, { clusterId }),
        operatorExposedSecretStore: await di.inject(operatorExposedSecretStoreInjectable, {
          clusterId,
        }),
        registryVulnerabilityStore: di.inject(registryVulnerabilityStoreInjectable, { clusterId }),
        parseImageName: di.inject(parseImageNameInjectionToken),
      },
      api,
    );
  },
});
export const ociImageStoreInjectionToken = ociImages.storeInjectionToken;

/**
 * Shares the stores of images and of vulnerability reports with the declaration above, since both
 * are injected by the same cluster id. Awaiting the image store here means that no overview store
 * exists before it.
 */
export const overviews = declareNamespacedKind(Overview, {
  createStore: async (dependencies, api, di) => {
    const { clusterId } = dependencies;

    return new OverviewStore(
      {
        ...dependencies,
        ...(await getCommonDependencies(di, clusterId)),
        imageStore: await di.inject(ociImageStoreInjectionToken, { clusterId }),
        trivyOperatorStore: await di.inject(operatorVulnerabilityStoreInjectable, { clusterId }),
      },
      api,
    );
  },
});
export const overviewStoreInjectionToken = overviews.storeInjectionToken;

/**
 * Needs no class of its own: the base store gets the one source of reports and the builder that
 * turns each into a ConfigAudit.
 */
export const configAudits = declareNamespacedKind(ConfigAudit, {
  createStore: async (dependencies, api, di) => {
    const { clusterId } = dependencies;

    return new TrivyResourceBaseStore(
      {
        ...dependencies,
        ...(await getCommonDependencies(di, clusterId)),
        operatorCrdStore: await di.inject(operatorConfigAuditStoreInjectable, { clusterId }),
      },
      api,
      createConfigAudit,
    );
  },
});
export const configAuditStoreInjectionToken = configAudits.storeInjectionToken;

/**
 * Follows two sources, the reports on roles of namespaces and those on roles of the cluster. No
 * builder is passed, because RoleStore itself pairs each source with its own.
 */
export const rbacAssessments = declareNamespacedKind(RbacAssessment, {
  createStore: async (dependencies, api, di) => {
    const { clusterId } = dependencies;

    return new RoleStore(
      {
        ...dependencies,
        ...(await getCommonDependencies(di, clusterId)),
        operatorCrdStore: await di.inject(operatorRbacAssessmentStoreInjectable, { clusterId }),
        operatorClusterRbacAssessmentStore: await di.inject(
          operatorClusterRbacAssessmentStoreInjectable,
          { clusterId },
        ),
      },
      api,
    );
  },
});
export const roleStoreInjectionToken = rbacAssessments.storeInjectionToken;

/** For objects of the cluster itself whose store has to wait for others. */
const declareStore = <Store>(
  kind: string,
  createStore: (di: Di, clusterId: string) => Promise<Store>,
) => {
  // The cast tells the type that the token really yields for this kind: a promise of the store.
  // Whoever injects it has to await it.
  const injectionToken = kubeObjectStoreInjectionToken.for(kind) as unknown as InjectionToken<
    Promise<Store>,
    StoreParameter
  >;

  // The token is part of the bunch, so that it can be exported from the same declaration as the
  // store. The id derives from the kind: "SomeKind" becomes "some-kind-store", so two kinds must
  // not share a name.
  return getInjectableBunch({
    injectionToken,
    store: getInjectable({
      id: `${kebabCase(kind)}-store`,
      injectionToken,
      lifecycle: kubeObjectStoreLifecycle,
      instantiate: (di, { clusterId }: StoreParameter) => createStore(di, clusterId),
    }),
  });
};

/**
 * Common to manifests and manifest lists. The logger stands after the spread and so takes the
 * place of one that the general dependencies may bring.
 */
const getManifestDependencies = async (di: Di, clusterId: string) => ({
  ...di.inject(storeDependenciesInjectable, clusterId),
  imageStore: await di.inject(ociImageStoreInjectionToken, { clusterId }),
  getLocalRegistryService: di.inject(getLocalRegistryServiceInjectable, clusterId),
  logError: di.inject(logErrorInjectionToken),
});

/**
 * Declared apart from the store, because declareStore registers a store only. The store below
 * injects its API through this token.
 */
export const ociImageManifestApi = declareApi(OciImageManifest);
/**
 * Asks the registry for two things, the manifest and the history of an image, each over its own
 * channel.
 */
export const ociImageManifestStore = declareStore(
  OciImageManifest.kind,
  async (di, clusterId) =>
    new OciImageManifestStore(
      {
        ...(await getManifestDependencies(di, clusterId)),
        getManifest: askRegistryFor(di, getManifestChannel),
        getImageHistoryData: askRegistryFor(di, getImageHistoryChannel),
      },
      di.inject(ociImageManifestApi.apiInjectionToken, clusterId),
    ),
);

export const ociImageManifestStoreInjectionToken = ociImageManifestStore.injectionToken;

export const ociImageManifestListApi = declareApi(OciImageManifestList);
/**
 * Gets the very store of manifests that others inject for this cluster, so that a manifest found
 * through a list and one found directly are in the same place.
 */
export const ociImageManifestListStore = declareStore(
  OciImageManifestList.kind,
  async (di, clusterId) =>
    new OciImageManifestListStore(
      {
        ...(await getManifestDependencies(di, clusterId)),
        getManifestList: askRegistryFor(di, getManifestListChannel),
        manifestStore: await di.inject(ociImageManifestStoreInjectionToken, { clusterId }),
      },
      di.inject(ociImageManifestListApi.apiInjectionToken, clusterId),
    ),
);
export const ociImageManifestListStoreInjectionToken = ociImageManifestListStore.injectionToken;

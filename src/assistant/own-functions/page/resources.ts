/*
 * Lets AI tools see the clusters, take the user to a list of resources and show the details of one
 * resource. The cluster ids that the listing gives are what the other two functions take, and both
 * check the id before they touch the window. Each of the two then works in a fixed order of
 * awaited steps, where a rejection stops the rest and becomes the tool's answer.
 */
import { computed } from "mobx";
import {
  openKubeDetailsPanelByHrefInjectionToken,
  toKubeResourceHref,
} from "#assistant/links/contracts.ts";
import { userInputInjectionToken } from "#core/ai-tool-driving/contracts.ts";
import {
  getAskAiFunctionInjectableBunch,
  getAskAiFunctionKind,
} from "#core/ask-ai-functions/contracts.ts";
import {
  clusterIsConnectedInjectionToken,
  connectClusterInjectionToken,
  expectKnownClusterInjectionToken,
} from "#kube/clusters/connecting/contracts.ts";
import { clustersInjectionToken } from "#kube/clusters/contracts.ts";
import { getKubeResourceKind } from "#kube/kind-registry/contracts.ts";
import { navigateToKubeResourceListInjectionToken } from "#resources/tabs/navigation/contracts.ts";
import { runKubectlInjectionToken } from "#storage/child-processes/contracts.ts";

export const listClustersFunction = getAskAiFunctionInjectableBunch({
  kind: getAskAiFunctionKind<
    object,
    {
      readonly clusters: readonly {
        readonly clusterId: string;
        readonly contextName: string;
        readonly isConnected: boolean;
      }[];
    }
  >()("list-clusters"),
  offeredIn: "every-conversation",
  description: "Tells which clusters Ostrel knows, and which of them it is connected to.",
  inputDescription: "Nothing: an empty object.",
  // MCP clients have a tool of this name, which tells them more.
  offeredWhile: {
    // The computed reads no observable, so the answer for a given conversation never changes:
    // offered with one, not offered without.
    instantiate: () => () => (conversation) => computed(() => conversation !== undefined),
  },
  outputDescription:
    "`clusters`: each with `clusterId` (string, the Ostrel cluster id that other functions take), `contextName` (string, its name in the kubeconfig) and `isConnected` (boolean).",
  invoke: {
    consumptions: [clusterIsConnectedInjectionToken, clustersInjectionToken],
    // Takes the clusters as they are at the time of the call and asks about their connections side
    // by side. The result keeps the order of the clusters, and one check that rejects makes the
    // whole call reject.
    instantiate: (di) => () => async () => ({
      clusters: await Promise.all(
        di
          .inject(clustersInjectionToken)()
          .get()
          .map(async ([clusterId, { contextName }]) => ({
            clusterId,
            contextName,
            isConnected: await di.inject(clusterIsConnectedInjectionToken)(clusterId),
          })),
      ),
    }),
  },
});

type List = {
  readonly clusterId: string;
  readonly kind: string;
  /**
   * Left out, it means the user's own selection, which differs from an empty array.
   */
  readonly namespaces?: readonly string[];
};

export const navigateToResourceListFunction = getAskAiFunctionInjectableBunch({
  kind: getAskAiFunctionKind<List>()("navigate-to-resource-list"),
  offeredIn: "every-conversation",
  description:
    "Takes the user, in Ostrel's main view, to a cluster's list of one kind of resource. Connects the cluster first when it isn't.",
  inputDescription:
    '`clusterId` (string): the Ostrel cluster id. `kind` (string): the kind of the resources, such as "Pod". `namespaces` (array of strings, optional): only those; the ones that the user has selected when left out.',
  inputSchema: {
    required: ["clusterId", "kind"],
    properties: {
      clusterId: { type: "string" },
      kind: { type: "string" },
      namespaces: { type: "array", items: { type: "string" } },
    },
  },
  outputDescription:
    "Nothing. Resolves once the list shows; fails for a cluster that Ostrel doesn't know or can't connect, and for a kind without a list.",
  invoke: {
    consumptions: [
      connectClusterInjectionToken,
      expectKnownClusterInjectionToken,
      navigateToKubeResourceListInjectionToken,
      userInputInjectionToken,
    ],
    // The order matters: an unknown id is refused before a connection is tried, and the view moves
    // after the cluster is connected and the user has paused.
    instantiate:
      (di) =>
      () =>
      async ({ clusterId, kind, namespaces }, { signal }) => {
        await di.inject(expectKnownClusterInjectionToken)(clusterId);
        await di.inject(connectClusterInjectionToken)(clusterId);
        // The user may have begun to type meanwhile.
        await di.inject(userInputInjectionToken)().untilPause(signal);
        // The key `namespaces` is absent when the input has none, so the navigation can tell that
        // from a given list. An empty array is truthy and is passed on as it is.
        await di.inject(navigateToKubeResourceListInjectionToken)()({
          clusterId,
          kind: getKubeResourceKind(kind),
          ...(namespaces && { namespaces }),
        });
      },
  },
});

/**
 * What it takes to name one resource in a cluster. `apiVersion` is the text from the manifest,
 * such as "v1" or "apps/v1".
 */
type Resource = {
  readonly clusterId: string;
  readonly kind: string;
  readonly apiVersion: string;
  readonly name: string;
  readonly namespace?: string;
  /**
   * Goes into the link by way of `toKubeResourceHref`; the check with kubectl makes do with the
   * kind.
   */
  readonly pluralResourceName?: string;
};

export const showResourceDetailsFunction = getAskAiFunctionInjectableBunch({
  kind: getAskAiFunctionKind<Resource>()("show-resource-details"),
  offeredIn: "every-conversation",
  description:
    "Shows the user the details of one Kubernetes resource in Ostrel, beside the list that it is in.",
  inputDescription:
    "`clusterId` (string): the Ostrel cluster id. `kind`, `apiVersion` and `name` (strings): those of the resource. `namespace` (string): for a resource that is in one. `pluralResourceName` (string): for a custom resource, `spec.names.plural` of its definition.",
  inputSchema: {
    required: ["clusterId", "kind", "apiVersion", "name"],
    properties: {
      clusterId: { type: "string" },
      kind: { type: "string" },
      apiVersion: { type: "string" },
      name: { type: "string" },
      namespace: { type: "string" },
      pluralResourceName: { type: "string" },
    },
  },
  outputDescription:
    "Nothing. Resolves once the details show; fails when there is no such resource.",
  invoke: {
    consumptions: [
      expectKnownClusterInjectionToken,
      openKubeDetailsPanelByHrefInjectionToken,
      runKubectlInjectionToken,
    ],
    // Opens the panel first and asks the cluster afterwards, so the user doesn't wait for kubectl.
    // When the resource isn't there, the panel has already been opened by the time the call
    // rejects.
    instantiate:
      (di) =>
      () =>
      async (resource, { signal }) => {
        await di.inject(expectKnownClusterInjectionToken)(resource.clusterId);
        await di.inject(openKubeDetailsPanelByHrefInjectionToken)()(toKubeResourceHref(resource));
        const { clusterId, kind, apiVersion, name, namespace } = resource;
        // Reversing puts the version first whether or not there is a group. "apps/v1" gives
        // version "v1" and group "apps", so a Deployment is asked for as "Deployment.v1.apps".
        // "v1" has no group, and a Pod becomes "Pod.v1.", where the closing dot makes kubectl read
        // "v1" as the version. The "--" before it keeps a name that starts with a dash from being
        // read as an option.
        const [version, group = ""] = apiVersion.split("/").toReversed();
        // The details of what isn't there are empty, and rejecting tells the tool why.
        await di.inject(runKubectlInjectionToken)(clusterId)(
          [
            "get",
            "--output=name",
            ...(namespace ? [`--namespace=${namespace}`] : []),
            "--",
            `${kind}.${version}.${group}`,
            name,
          ],
          signal && { signal },
        );
      },
  },
});

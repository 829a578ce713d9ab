/*
 * Provides the store, the table and the columns for custom resources, which are told apart by
 * cluster, group and name. The store is found by waiting until the cluster's API manager has one
 * for the path of the kind. The table takes its rows from that store. The columns wait for the
 * same store, then read the definition of the kind and turn its printer columns into list columns
 * between the common ones.
 */
import { kebabCase } from "es-toolkit";
import type { CustomResourceColumnDefinition } from "kubernetes-types/apiextensions/v1.d.ts";
import { when } from "mobx";
import { getInjectable, getKeyedSingletonLifecycleForObject } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { formatJSONValue, safeJSONPathValue } from "#core/utilities/parsers/json-path.ts";
import { formatDuration } from "#core/utilities/texts/durations.ts";
import { markRoundedNumbers } from "#core/utilities/values/whole-numbers.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { toResourcePath } from "#kube/api/paths.ts";
import { customResourceDefinitionApiInjectionToken } from "#kube/kinds/custom-resource-definition/custom-resource-definition.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import type { BaseKubeObjectStore } from "#kube/stores/base-store.ts";
import { apiManagerInjectionToken } from "#kube/stores/contracts.ts";
import { ageColumn, nameColumn, namespaceColumn } from "#resources/lists/page/common-columns.tsx";
import { getKubeStoreItemListBunch } from "#resources/lists/page/kube-lists.ts";
import type { ListColumn } from "#resources/lists/page/list-columns.ts";
import { StatusText } from "#resources/lists/page/status-text.tsx";
import { ReactiveDuration } from "#ui/components/texts/dates.tsx";

// One table for the objects of whatever else a cluster serves. Each kind is a list of its own.

/** Such as the group "cert-manager.io" and the name "certificates". */
export type CustomResourcesParam = ClusterTab & { readonly group: string; readonly name: string };

/**
 * Leaves out the tab, so all tabs that show the same kind in the same cluster share one store and
 * one set of columns.
 */
export const customResourcesScopeLifecycle =
  getKeyedSingletonLifecycleForObject<CustomResourcesParam>()("clusterId", "group", "name")();

/**
 * Counts the tab as well, so two tabs with the same kind each have a view of their own.
 */
export const customResourcesViewLifecycle =
  getKeyedSingletonLifecycleForObject<CustomResourcesParam>()(
    "clusterId",
    "tabId",
    "group",
    "name",
  )();

/**
 * Has the same parts as the scope and no tab, so the key stays the same whichever tab shows the
 * kind.
 */
export const customResourcesScopeStorageKey = ({ clusterId, group, name }: CustomResourcesParam) =>
  [clusterId, group, name] as const;

export const customResourceStoreInjectable = getInjectable({
  id: "custom-resource-store",
  lifecycle: customResourcesScopeLifecycle,
  // The promise stays pending for as long as the cluster has no such store, as there is no time
  // limit. Whoever needs the store has to be able to wait.
  instantiate: async (
    di,
    { clusterId, group, name }: CustomResourcesParam,
  ): Promise<BaseKubeObjectStore> => {
    const apiManager = await di.inject(apiManagerInjectionToken, { clusterId });
    const path = `/apis/${group}/${name}`;
    // Looks the store up anew at each call, which lets the wait below notice an API that is
    // registered later. The path has no version, so the API's base is brought to the same form
    // before they are compared.
    const getStore = () =>
      apiManager.getStore(apiManager.getApi(({ apiBase }) => toResourcePath(apiBase) === path));

    // What a cluster serves is known only some time after it was connected.
    await when(() => getStore() !== undefined);

    // The cast holds because the wait ends only once there is a store.
    return getStore() as BaseKubeObjectStore;
  },
});

export const customResourcesBunch = getKubeStoreItemListBunch<KubeObject, CustomResourcesParam>({
  id: "custom-resources",
  scope: {
    lifecycle: customResourcesScopeLifecycle,
    viewLifecycle: customResourcesViewLifecycle,
    storageKey: customResourcesScopeStorageKey,
  },
  storeFor: (di, param) => di.inject(customResourceStoreInjectable, param),
});

export const { kind: customResourcesTableId, kind: customResourcesTableKind } =
  customResourcesBunch;
export const customResourcesColumnInjectionToken =
  customResourcesBunch.contributables.columnInjectionToken;
export const customResourcesColumnsInjectionToken =
  customResourcesBunch.contributables.columnsInjectionToken;

/** A column that `kubectl get` has as well. */
const getPrinterColumn = ({
  name,
  type,
  jsonPath,
}: CustomResourceColumnDefinition): ListColumn<KubeObject> => {
  const isDate = type === "date";
  // A number stays a number, so that 9 sorts before 10; as texts they would sort the other way
  // round. Anything else becomes text.
  const getValue = (object: KubeObject) => {
    const value = safeJSONPathValue(object, jsonPath);

    return typeof value === "number" ? value : formatJSONValue(markRoundedNumbers(value));
  };
  // Only for display and export of the raw content. Sorting uses the unmarked value, which keeps
  // numbers comparable.
  const getShownValue = (object: KubeObject) =>
    markRoundedNumbers(getValue(object)) as ReturnType<typeof getValue>;

  // Dates sort by their negated time, so a later date has the smaller sort value: 2000 becomes
  // -2000, which is below -1000. The id is derived from the header, as in "Not After" to
  // "not-after".
  return {
    id: kebabCase(name),
    header: name,
    size: 180,
    content: (object) => {
      const value = getShownValue(object);

      if (isDate) {
        // Positive for a date still to come: one that is 90 minutes ahead gives 5400000 and is
        // shown with "in". A date in the past, or one that cannot be parsed and gives NaN, fails
        // the comparison and goes to the other branch.
        const wait = Date.parse(String(value)) - Date.now();

        // Certificates, for one, tell when they end.
        return wait > 0 ? `in ${formatDuration(wait)}` : <ReactiveDuration timestamp={value} />;
      }

      return typeof value === "number" ? value : <StatusText status={value} />;
    },
    rawContent: getShownValue,
    sortingCallback: isDate ? (object) => -new Date(getValue(object)).getTime() : getValue,
  };
};

export const customResourceColumnsInjectable = getInjectable({
  id: "custom-resource-columns",
  injectionToken: customResourcesColumnsInjectionToken,
  lifecycle: customResourcesScopeLifecycle as never,
  instantiate: async (di, param: ClusterTab): Promise<readonly ListColumn<KubeObject>[]> => {
    // The token's type knows only the cluster and the tab, so the cast brings back the group and
    // name that this table is opened with.
    const { clusterId, group, name } = param as CustomResourcesParam;
    const definitionApi = di.inject(customResourceDefinitionApiInjectionToken, clusterId);
    // Shared with the table through the scope. Its API tells whether the kind is namespaced.
    const { api } = await di.inject(customResourceStoreInjectable, param as CustomResourcesParam);
    // Kubernetes names a definition by plural and group, such as "certificates.cert-manager.io".
    const definition = await definitionApi.getV2({ desc: { name: `${name}.${group}` } });

    // A failure here is only logged. The table then still has its common columns, so the objects
    // can be listed without the definition.
    if (!definition.isOk) {
      di.inject(logWarningInjectionToken)("No columns of a custom resource", definition.error);
    }

    const columns = definition.isOk ? (definition.value?.getPrinterColumns() ?? []) : [];

    // The creation time is left out of the printer columns because the age column shows it
    // already. A namespaced kind with two printer columns gets 10 for the name, 20 for the
    // namespace, 30 and 40 for the two, and 50 for the age. An order number that a column brings
    // itself wins, as the spread comes last.
    return [
      nameColumn,
      ...(api.isNamespaced ? [namespaceColumn] : []),
      ...columns
        .filter(({ jsonPath }) => jsonPath !== ".metadata.creationTimestamp")
        .map(getPrinterColumn),
      ageColumn,
    ].map((column, index) => ({ orderNumber: 10 * (index + 1), ...column }));
  },
});

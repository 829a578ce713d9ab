/*
 * Describes the definitions of custom resources and finds them by group or by an object they
 * define. One version is picked for each definition, and its name, its path and its printer
 * columns all rest on that choice. The store groups its items for lookups by group and plural
 * name, and compares kind and version to find the definition of an object.
 */
import type {
  CustomResourceColumnDefinition,
  CustomResourceDefinitionSpec,
  CustomResourceDefinitionStatus,
  CustomResourceDefinitionVersion,
} from "kubernetes-types/apiextensions/v1.d.ts";
import { computed, makeObservable } from "mobx";
import type { KubeApi } from "#kube/api/kube-api.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import { createKubeApiURL } from "#kube/api/paths.ts";
import type { KubeObjectStoreDependencies } from "#kube/stores/base-store.ts";
import { NonNamespacedKubeObjectStore } from "#kube/stores/non-namespaced-store.ts";
import { declareClusterKind } from "../declare-kind.ts";

export class CustomResourceDefinition extends KubeObject<
  CustomResourceDefinitionSpec,
  CustomResourceDefinitionStatus
> {
  static readonly kind = "CustomResourceDefinition";
  static readonly namespaced = false;
  static readonly apiBase = "/apis/apiextensions.k8s.io/v1/customresourcedefinitions";

  getGroup(): string {
    return this.spec.group ?? "";
  }

  /** The one that we ask for: the one that is stored, as long as it is served. */
  getVersion(): string {
    return this.#getServedVersion()?.name ?? "";
  }

  getPluralName(): string {
    return this.spec.names?.plural ?? "";
  }

  getResourceKind(): string {
    return this.spec.names?.kind ?? "";
  }

  getScope(): string {
    return this.spec.scope ?? "";
  }

  isNamespaced(): boolean {
    return this.getScope() === "Namespaced";
  }

  /** The path of its resources: "/apis/cert-manager.io/v1/certificates" */
  getResourceApiBase(): string {
    return createKubeApiURL({
      apiGroup: this.getGroup(),
      apiVersion: this.getVersion(),
      resource: this.getPluralName(),
    });
  }

  /** What `kubectl get` shows of its resources besides their names and ages. */
  getPrinterColumns(): readonly CustomResourceColumnDefinition[] {
    // From the same version that getVersion names, so the columns fit the resources that are asked
    // for.
    return this.#getServedVersion()?.additionalPrinterColumns ?? [];
  }

  /**
   * Undefined when no version is served, which makes getVersion an empty text.
   */
  #getServedVersion(): CustomResourceDefinitionVersion | undefined {
    const served = this.spec.versions?.filter((version) => version.served) ?? [];

    // With v1beta1 served and v1 both served and stored, v1 is taken. If the stored one is not
    // served, the first served one in the order of the spec is taken.
    return served.find(({ storage }) => storage) ?? served[0];
  }
}

export class CustomResourceDefinitionStore extends NonNamespacedKubeObjectStore<CustomResourceDefinition> {
  constructor(dependencies: KubeObjectStoreDependencies, api: KubeApi<CustomResourceDefinition>) {
    super(dependencies, api);
    // Makes the getter below a cached value that is worked out again when the items change. MobX
    // needs this call in the constructor, after super.
    makeObservable(this, { groups: computed });
  }

  /**
   * Definitions without a group are gathered under the empty text.
   */
  get groups(): ReadonlyMap<string, readonly CustomResourceDefinition[]> {
    return Map.groupBy(this.items, (definition) => definition.getGroup());
  }

  getByGroup(group: string, pluralName: string): CustomResourceDefinition | undefined {
    return this.groups.get(group)?.find((each) => each.getPluralName() === pluralName);
  }

  /** The definition of an object. */
  getByObject({
    kind,
    apiVersion,
  }: Pick<KubeObject, "kind" | "apiVersion">): CustomResourceDefinition | undefined {
    // For "cert-manager.io/v1" and "Certificate", the group, the picked version and the kind must
    // all match. An object in another served version of the same definition is not found.
    return this.items.find(
      (each) =>
        each.getResourceKind() === kind && `${each.getGroup()}/${each.getVersion()}` === apiVersion,
    );
  }
}

export const customResourceDefinitionKindBunch = declareClusterKind(CustomResourceDefinition, {
  createStore: (dependencies, api) => new CustomResourceDefinitionStore(dependencies, api),
});
export const customResourceDefinitionApiInjectionToken =
  customResourceDefinitionKindBunch.apiInjectionToken;
export const customResourceDefinitionStoreInjectionToken =
  customResourceDefinitionKindBunch.storeInjectionToken;

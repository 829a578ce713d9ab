/*
 * Reads ingress classes and marks them as the default or not, by an annotation that holds "true"
 * or "false" as text. The API class adds an older path to fall back on and a verb that patches the
 * annotation. The kind is declared with this API class, and the actions for listing and marking
 * inject that API for a given cluster. Unlike the older verb, the marking actions answer with a
 * result. The annotation's name is shared by reading and writing, so the two can't drift apart.
 */
import type { IngressClassSpec } from "kubernetes-types/networking/v1.d.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import type { KubeApiDependencies, KubeApiOptions } from "#kube/api/kube-api.ts";
import { KubeObject, type ResourceDescriptor } from "#kube/api/kube-object.ts";
import { getApiClass } from "../api-class.ts";
import { declareAction } from "../declare-action.ts";
import { declareClusterKind } from "../declare-kind.ts";

export const ingressClassDefaultAnnotationName = "ingressclass.kubernetes.io/is-default-class";

export class IngressClass extends KubeObject<IngressClassSpec> {
  static readonly kind = "IngressClass";
  static readonly namespaced = false;
  static readonly apiBase = "/apis/networking.k8s.io/v1/ingressclasses";
  static readonly ANNOTATION_IS_DEFAULT = ingressClassDefaultAnnotationName;

  /** Whether ingresses without a class are of this one. */
  get isDefault(): boolean {
    // Annotation values are text, so "false" has to be told apart by comparison: it would be
    // truthy by itself.
    return this.metadata.annotations?.[ingressClassDefaultAnnotationName] === "true";
  }

  getController(): string | undefined {
    return this.spec.controller;
  }

  /**
   * This getter and the four after it describe the object that holds the controller's parameters,
   * not the controller itself. Parameters are optional, so each gives undefined without them.
   */
  getCtrlApiGroup(): string | undefined {
    return this.spec.parameters?.apiGroup;
  }

  getCtrlScope(): string | undefined {
    return this.spec.parameters?.scope;
  }

  getCtrlNs(): string | undefined {
    return this.spec.parameters?.namespace;
  }

  getCtrlKind(): string | undefined {
    return this.spec.parameters?.kind;
  }

  getCtrlName(): string | undefined {
    return this.spec.parameters?.name;
  }
}

export class IngressClassApi extends getApiClass(IngressClass) {
  constructor(
    dependencies: KubeApiDependencies,
    options: Partial<KubeApiOptions<IngressClass>> = {},
  ) {
    // The caller's options come last and so replace these defaults; a list of fallback paths given
    // there replaces this one as a whole.
    super(dependencies, {
      checkPreferredVersion: true,
      fallbackApiBases: ["/apis/extensions/v1beta1/ingressclasses"],
      ...options,
    });
  }

  /** Throws, as all older verbs do. */
  setAsDefault(desc: ResourceDescriptor, isDefault = true): Promise<IngressClass> {
    // Turning it off writes "false" and leaves the annotation in place.
    const annotations = { [ingressClassDefaultAnnotationName]: String(isDefault) };

    return this.patch(desc, { metadata: { annotations } }, "strategic") as Promise<IngressClass>;
  }
}

export const ingressClassKindBunch = declareClusterKind(IngressClass, {
  ApiClass: IngressClassApi,
});
export const ingressClassApiInjectionToken = ingressClassKindBunch.apiInjectionToken;
export const ingressClassStoreInjectionToken = ingressClassKindBunch.storeInjectionToken;
export const ingressClassesInjectionToken =
  ingressClassKindBunch.consumables.resourcesInjectionToken;
export const isIngressClass = ingressClassKindBunch.isOfKind;

export const listingOfIngressClasses = declareAction("list-ingress-classes", (di, clusterId) => {
  const api = di.inject(ingressClassApiInjectionToken, clusterId);

  // Bound because the function is handed out by itself and would lose its API otherwise.
  return api.listV2.bind(api);
});

export const listIngressClassesInjectionToken = listingOfIngressClasses.injectionToken;

/** Other classes stay as they are. */
const declareMarking = (id: string, isDefault: boolean) =>
  declareAction(id, (di, clusterId) => {
    const api = di.inject(ingressClassApiInjectionToken, clusterId);
    const annotations = { [ingressClassDefaultAnnotationName]: String(isDefault) };

    // The patch holds nothing but the one annotation. On success the patched object is dropped, so
    // callers learn whether it worked but don't get the new class.
    return async (name: string, uid?: string): Promise<Result<undefined>> =>
      result.map(
        await api.patchV2({ desc: { name, uid }, data: { metadata: { annotations } } }),
        () => undefined,
      );
  });

export const settingOfDefaultIngressClass = declareMarking("set-ingress-class-as-default", true);
export const setIngressClassAsDefaultInjectionToken = settingOfDefaultIngressClass.injectionToken;

export const unsettingOfDefaultIngressClass = declareMarking(
  "unset-ingress-class-as-default",
  false,
);
export const unsetIngressClassAsDefaultInjectionToken =
  unsettingOfDefaultIngressClass.injectionToken;

import {
  KubeApi,
  type KubeApiClass,
  type KubeApiDependencies,
  type KubeApiOptions,
} from "#kube/api/kube-api.ts";
import type { KubeObject, KubeObjectConstructor } from "#kube/api/kube-object.ts";

/** The API of a kind as a class that knows its objects: `new ConfigMapApi(dependencies)` */
export const getApiClass = <
  SomeObject extends KubeObject,
  Api extends KubeApi<SomeObject> = KubeApi<SomeObject>,
>(
  objectConstructor: KubeObjectConstructor<SomeObject>,
  /** Adds verbs of its own. */
  Verbs?: KubeApiClass<SomeObject, Api>,
) => {
  const Base: KubeApiClass<SomeObject> = Verbs ?? KubeApi;

  return class extends Base {
    constructor(
      dependencies: KubeApiDependencies,
      options: Partial<KubeApiOptions<SomeObject>> = {},
    ) {
      super(dependencies, { objectConstructor, ...options });
    }
  } as new (
    dependencies: KubeApiDependencies,
    options?: Partial<KubeApiOptions<SomeObject>>,
  ) => Api;
};

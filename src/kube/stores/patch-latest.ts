import type { MaybePromise } from "#core/utilities/values/types.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { getErrorStatus } from "#kube/api/kube-status.ts";
import { type BaseKubeObjectStore, getResourceDescriptor } from "./base-store.ts";

const mostAttempts = 4;

/**
 * Changes an object as it is now, whatever has become of it since it was last heard of. Where others change it at the
 * same time, the change is made out anew. What `getChange` throws ends it.
 */
export const patchLatest = async <SomeObject extends KubeObject>(
  store: BaseKubeObjectStore<SomeObject>,
  object: SomeObject,
  getChange: (current: SomeObject) => MaybePromise<object>,
): Promise<SomeObject> => {
  for (let attempt = 1; ; attempt += 1) {
    const current = (await store.api.get(getResourceDescriptor(object))) ?? object;
    const { resourceVersion } = current.metadata;
    const patch = { ...(await getChange(current)), metadata: { resourceVersion } };

    try {
      return await store.patch(object, patch, "merge");
    } catch (error) {
      if (getErrorStatus(error) !== 409 || attempt === mostAttempts) {
        throw error;
      }
    }
  }
};

import type { KubeObject } from "./kube-object.ts";
import { createKubeApiURL } from "./paths.ts";

// The application makes up objects itself, of kinds that no cluster knows.

/** The API version of these kinds. */
export const syntheticApiVersion = "fake.ostrelapps.dev/v1";

/** The path of an object of such a kind. */
export const getSyntheticPath = (
  { apiBase }: { readonly apiBase: string },
  name: string,
  namespace?: string,
): string =>
  createKubeApiURL({
    apiVersion: syntheticApiVersion,
    resource: apiBase.slice(apiBase.lastIndexOf("/") + 1),
    namespace,
    name,
  });

const syntheticPaths = ["/apis/fake.k8sostrel.dev/v1alpha1", `/apis/${syntheticApiVersion}`];

/** Whether the cluster has the object, so that it can be changed there. */
export const isInCluster = ({ selfLink }: KubeObject): boolean =>
  !syntheticPaths.some((path) => selfLink.startsWith(path));

import type { KubeObject } from "./kube-object.ts";

/** Where the application keeps what it has made up itself of the objects of clusters. */
const syntheticPaths = [
  "/apis/fake.k8sostrel.dev/v1alpha1",
  "/apis/fake.ostrelapps.dev/v1",
] as const;

/** Whether the cluster has the object, so that it can be changed there. */
export const isInCluster = ({ selfLink }: KubeObject): boolean =>
  !syntheticPaths.some((path) => selfLink.startsWith(path));

import type { Container, PodSpec } from "kubernetes-types/core/v1.d.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";

/** Holds the whole object once more, as it was last applied. */
const lastApplied = "kubectl.kubernetes.io/last-applied-configuration";

const withoutValues = (container: Container): Container => ({
  ...container,
  ...(container.env && { env: container.env.map(({ value: _, ...variable }) => variable) }),
});

const containerLists = ["containers", "initContainers", "ephemeralContainers"] as const;

const isPodSpec = (value: object): value is PodSpec =>
  "containers" in value && Array.isArray(value.containers);

const clean = (value: unknown): unknown => {
  if (Array.isArray(value)) {
    return value.map(clean);
  }

  if (typeof value !== "object" || value === null) {
    return value;
  }

  const cleaned = Object.fromEntries(
    Object.entries(value).map(([name, inner]) => [name, clean(inner)]),
  );

  return isPodSpec(value)
    ? {
        ...cleaned,
        ...Object.fromEntries(
          containerLists
            .filter((name) => value[name])
            .map((name) => [name, (value[name] as readonly Container[]).map(withoutValues)]),
        ),
      }
    : cleaned;
};

/** The part of an object that may be shown to others. The variables of its containers are often passwords. */
export const toSharedResource = (object: KubeObject): object => {
  const copy = JSON.parse(JSON.stringify(object)) as KubeObject;
  const { [lastApplied]: _, ...annotations } = copy.metadata.annotations ?? {};

  return clean({ ...copy, metadata: { ...copy.metadata, annotations } }) as object;
};

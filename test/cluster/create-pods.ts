/*
 * Fills a cluster with pods and keeps their status changing. Both functions rely on the names
 * `pod-0` up to `pod-<count - 1>`, so the pods have to be there before they are changed, and with
 * no smaller a count.
 */
import { range } from "es-toolkit";
import type { Disposer } from "#core/utilities/values/types.ts";
import type { TestCluster } from "./start-cluster.ts";

/** As large as those of a usual cluster. Nothing runs them. */
const getPod = (index: number) => ({
  apiVersion: "v1",
  kind: "Pod",
  metadata: {
    name: `pod-${index}`,
    labels: { app: `app-${index % 100}`, "pod-template-hash": "5d78c9869d" },
  },
  spec: {
    schedulerName: "none",
    containers: ["main", "proxy"].map((name) => ({
      name,
      image: `registry.example.com/some/${name}:1.2.3`,
      env: Array.from({ length: 10 }, (_, number) => ({
        name: `SOME_VARIABLE_${number}`,
        value: `some value of the variable ${number}`,
      })),
      resources: { requests: { cpu: "100m", memory: "128Mi" } },
    })),
  },
});

/** Fills the namespace of a test with pods. */
export const createPods = async (
  cluster: Pick<TestCluster, "create">,
  count: number,
): Promise<void> => {
  // A stack shared by the 32 loops below. Taking from it is synchronous, so no index is taken
  // twice; a count of 3 gives 2, 1, 0.
  const remaining = Array.from({ length: count }, (_, index) => index);

  await Promise.all(
    Array.from({ length: 32 }, async () => {
      for (let next = remaining.pop(); next !== undefined; next = remaining.pop()) {
        await cluster.create(getPod(next));
      }
    }),
  );
};

/** Has so many of them change every second, until it is told to stop. */
export const changePods = (
  cluster: Pick<TestCluster, "namespace" | "request">,
  count: number,
  perSecond: number,
): Disposer => {
  let last = 0;

  const change = () => {
    // Goes round: with a count of 3 it yields 1, 2, 0, 1. The count must be above zero, as a
    // remainder by zero is NaN.
    last = (last + 1) % count;

    return cluster.request(
      "PATCH",
      `/api/v1/namespaces/${cluster.namespace}/pods/pod-${last}/status`,
      { status: { phase: ["Pending", "Running"][Math.floor(Date.now() / 1_000) % 2] } },
      "application/merge-patch+json",
    );
  };
  // A failed patch is swallowed here instead of becoming an unhandled rejection. A round doesn't
  // wait for the one before it.
  const timer = setInterval(() => void Promise.allSettled(range(perSecond).map(change)), 1_000);

  return () => clearInterval(timer);
};

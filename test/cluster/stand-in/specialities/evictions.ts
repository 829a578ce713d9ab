/*
 * Answers a request to evict a pod. It checks the version, looks for a disruption budget that
 * forbids the eviction, and only then deletes the pod and reports success. Both refusals are
 * thrown, so they leave the pod untouched.
 */
import { answer, type Call } from "../call.ts";
import type { Objects } from "../objects.ts";
import { badRequest, Refusal } from "../refusal.ts";
import type { Store } from "../store.ts";

/** Deletes a pod, unless a budget needs it. */
export const createEvictions =
  (store: Store, objects: Objects) =>
  async ({ resource, namespace, name = "", readBody, response }: Call) => {
    // An eviction that names no version counts as "policy/v1".
    const { apiVersion = "policy/v1", deleteOptions = {} } = await readBody();

    if (!["policy/v1", "policy/v1beta1"].includes(apiVersion)) {
      throw badRequest(
        `Eviction in version "${apiVersion.split("/").at(-1)}" cannot be handled as a Eviction: no kind "Eviction" is registered for version "${apiVersion}"`,
      );
    }

    const pod = objects.get(resource, namespace, name);
    // Only a budget that allows exactly 0 disruptions blocks, so one without a status doesn't.
    // With no `matchLabels`, it applies to every pod of the namespace.
    const budget = store
      .list("policy/poddisruptionbudgets", namespace)
      .find(
        ({ spec, status }) =>
          status?.disruptionsAllowed === 0 &&
          Object.entries(spec.selector?.matchLabels ?? {}).every(
            ([key, value]) => pod.metadata.labels?.[key] === value,
          ),
      );

    if (budget) {
      // Clients such as `kubectl drain` take a 429 as a sign to try again later.
      throw new Refusal(
        429,
        "TooManyRequests",
        "Cannot evict pod as it would violate the pod's disruption budget.",
        {
          causes: [
            {
              reason: "DisruptionBudget",
              message: `The disruption budget ${budget.metadata.name} needs ${budget.status.desiredHealthy} healthy pods and has ${budget.status.currentHealthy} currently`,
            },
          ],
        },
      );
    }

    objects.remove(resource, pod, deleteOptions);
    answer(response, 201, {
      kind: "Status",
      apiVersion: "v1",
      metadata: {},
      status: "Success",
      code: 201,
    });
  };

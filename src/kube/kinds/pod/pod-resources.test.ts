/*
 * Checks how the amounts of a pod's containers combine into one figure, and that a resource
 * without a limit gets no entry.
 */
import { expect, it } from "vitest";
import { Pod } from "./pod.ts";
import { getPodResources } from "./pod-resources.ts";

const getContainer = (cpu: string, more = {}) => ({
  name: cpu,
  resources: { requests: { cpu }, limits: { memory: "1Gi" } },
  ...more,
});

// In the third case the first init container keeps its 1 core: start-up peaks at 1 + 0.5 = 1.5,
// running takes 1 + 2 = 3, and the higher counts.
it.each([
  ["adds up its containers", { containers: [getContainer("500m"), getContainer("1")] }, 1.5],
  [
    "counts what prepares it only where that takes more",
    { initContainers: [getContainer("2"), getContainer("3")], containers: [getContainer("1")] },
    3,
  ],
  [
    "counts containers that go on running beside the others",
    {
      initContainers: [getContainer("1", { restartPolicy: "Always" }), getContainer("500m")],
      containers: [getContainer("2")],
    },
    3,
  ],
  ["adds what its sandbox takes", { containers: [getContainer("1")], overhead: { cpu: "1" } }, 2],
])("of a pod %s", (_, spec, cpu) => {
  const pod = new Pod({ metadata: { name: "web" }, spec });

  expect(getPodResources(pod, "requests")).toEqual({ cpu });
  // The containers limit only memory, so even the overhead's cpu must not show up.
  expect(getPodResources(pod, "limits")).not.toHaveProperty("cpu");
});

/*
 * Calls the figures with no nodes and few or no measured points, so what comes out depends on the
 * pods alone, or on the one point that is given.
 */
import { expect, it } from "vitest";
import { Pod } from "#kube/kinds/pod/pod.ts";
import { getUsageFigures } from "./usage-figures.ts";

const containers = [{ name: "web", resources: { requests: { cpu: "500m" } } }];
const pod = new Pod({ metadata: { name: "web" }, spec: { nodeName: "one", containers } });
const pending = new Pod({ metadata: { name: "waits" }, spec: { containers } });

it("counts no pod that waits for a node", () => {
  const { cpu, pods } = getUsageFigures({}, [], [pod, pending]);

  // "500m" is half a core. The second pod names no node, so it adds neither to 0.5 nor to the
  // count of 1.
  expect([cpu.requests, pods.usage]).toEqual([0.5, 1]);
});

it("gives no sum of pods that are still on their way, and what is measured at once", () => {
  expect(getUsageFigures({}, [], [pod]).cpu.requests).toBe(0.5);
  expect(getUsageFigures({}, [], undefined).cpu.requests).toBeUndefined();
  expect(getUsageFigures({ cpuRequests: 2 }, [], undefined).cpu.requests).toBe(2);
});

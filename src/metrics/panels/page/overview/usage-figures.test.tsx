import { expect, it } from "vitest";
import { Pod } from "#kube/kinds/pod/pod.ts";
import { getUsageFigures } from "./usage-figures.ts";

const pod = new Pod({
  metadata: { name: "web" },
  spec: { containers: [{ name: "web", resources: { requests: { cpu: "500m" } } }] },
});

it("gives no sum of pods that are still on their way, and what is measured at once", () => {
  expect(getUsageFigures({}, [], [pod]).cpu.requests).toBe(0.5);
  expect(getUsageFigures({}, [], undefined).cpu.requests).toBeUndefined();
  expect(getUsageFigures({ cpuRequests: 2 }, [], undefined).cpu.requests).toBe(2);
});

/*
 * Checks that a guarded patch gives exactly the edited object when applied to an unchanged one,
 * and is refused once the list elements have moved. Each case edits a fresh pod, and the same
 * patch is then applied to two different pods.
 */
import { expect, it } from "vitest";
import { applyOperations } from "#test/cluster/stand-in/patches.ts";
import { createGuardedPatch } from "./guarded-patch.ts";

type Container = {
  readonly name: string;
  readonly image: string;
  readonly ports?: { containerPort: number }[];
  readonly args?: string[];
};

/**
 * Built anew on each call, because the edits below change it in place.
 */
const getPod = (): { spec: { containers: Container[] } } => ({
  spec: {
    containers: [
      { name: "web", image: "web:1", ports: [{ containerPort: 80 }, { containerPort: 443 }] },
      { name: "log", image: "log:1", args: ["-v", "-q"] },
    ],
  },
});

const change = (edit: (containers: Container[]) => void) => {
  const pod = getPod();
  edit(pod.spec.containers);

  return pod;
};

it.each([
  ["an image", change(([, log]) => Object.assign(log as object, { image: "log:2" }))],
  ["a port", change(([web]) => Object.assign(web?.ports?.[1] as object, { containerPort: 8443 }))],
  ["an argument", change(([, log]) => log?.args?.shift())],
  ["the order", change((containers) => containers.reverse())],
  ["a container more", change((containers) => containers.unshift({ name: "init", image: "a" }))],
])("changes %s, or is refused where others have moved it", (_, edited) => {
  const patch = createGuardedPatch(getPod(), edited);
  const apply = (pod: object) => applyOperations(pod, patch);

  expect(apply(getPod())).toEqual(edited);
  expect(() =>
    apply(
      change((containers) => {
        // The new container takes index 0 and pushes "web" to 1 and "log" to 2, so a test of the
        // element at its old index fails.
        containers.unshift({ name: "proxy", image: "proxy:1", ports: [{ containerPort: 1 }] });
      }),
    ),
  ).toThrow("the server rejected our request");
});

import { mapValues, pick } from "es-toolkit";
import type { Container } from "kubernetes-types/core/v1.d.ts";
import { quantityToNumber } from "#core/utilities/texts/quantities.ts";
import type { Pod } from "./pod.ts";

/** By the names of resources: cores of "cpu", bytes of "memory". */
export type ResourceAmounts = Readonly<Record<string, number>>;

const merge =
  (join: (one: number, other: number) => number) =>
  (...all: readonly ResourceAmounts[]): ResourceAmounts => {
    const merged: Record<string, number> = {};

    for (const [name, amount] of all.flatMap((each) => Object.entries(each))) {
      merged[name] = join(merged[name] ?? 0, amount);
    }

    return merged;
  };

export const addAmounts = merge((one, other) => one + other);
const takeHighest = merge(Math.max);

const toAmounts = (quantities: Readonly<Record<string, string>> = {}) =>
  mapValues(quantities, (quantity) => quantityToNumber(quantity) ?? 0);

/** The resources that all containers of a pod take at a time, as its scheduler reckons. */
export const getPodResources = (pod: Pod, bound: "requests" | "limits"): ResourceAmounts => {
  const read = ({ resources }: Container) => toAmounts(resources?.[bound]);
  let sidecars: ResourceAmounts = {};
  let highestAtStart: ResourceAmounts = {};

  for (const container of pod.getInitContainers()) {
    const running = addAmounts(sidecars, read(container));
    highestAtStart = takeHighest(highestAtStart, running);

    if ((container as { readonly restartPolicy?: string }).restartPolicy === "Always") {
      sidecars = running;
    }
  }

  const total = takeHighest(addAmounts(sidecars, ...pod.getContainers().map(read)), highestAtStart);
  const overhead = toAmounts(pod.spec.overhead);

  return addAmounts(
    total,
    // What has no limit gets none by that.
    bound === "requests" ? overhead : pick(overhead, Object.keys(total)),
  );
};

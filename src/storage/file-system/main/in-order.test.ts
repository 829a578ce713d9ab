/*
 * Checks the order of work by the steps it writes down, with a pause in each where others could
 * cut in.
 */
import { setImmediate } from "node:timers/promises";
import { expect, it } from "vitest";
import { createOrder } from "./in-order.ts";

it("does one thing at a time for each path, also when more comes while the second is at it", async () => {
  const inOrder = createOrder();
  const steps: string[] = [];
  const work = (path: string, name: string) =>
    inOrder(path, async () => {
      steps.push(`${name} begins`);
      await setImmediate();
      steps.push(`${name} ends`);
    });

  const first = work("a", "first");
  const second = work("a", "second");
  await first;
  // The third comes when the first is done but the second is not, so it must wait for the second.
  // The other path waits for nobody.
  await Promise.all([second, work("a", "third"), work("b", "other")]);

  expect(steps.filter((step) => !step.startsWith("other"))).toEqual([
    ...["first begins", "first ends", "second begins", "second ends"],
    ...["third begins", "third ends"],
  ]);
  expect(steps.indexOf("other begins")).toBeLessThan(steps.indexOf("third begins"));
});

/*
 * Draws components to see how useTracked follows MobX values: when it draws again, when it lets go
 * of a former value, and how a scheduler holds drawing back. The cases of isReactNode stand at the
 * end.
 */
import { computed, getObserverTree, type IComputedValue, observable, runInAction } from "mobx";
import { expect, it, vi } from "vitest";
import { render } from "vitest-browser-react";
import { isReactNode } from "./react-node.ts";
import { useTracked } from "./use-tracked.ts";

const Count = ({ of }: { of: IComputedValue<number> }) => `${useTracked(of)} pods`;

it("useTracked draws a component again with each new value, as long as it is there", async () => {
  const warn = vi.spyOn(console, "warn");
  const box = observable.box(1);
  // With requiresReaction, MobX warns about a read outside a reaction, so the last check shows
  // that drawing caused none.
  const double = computed(() => box.get() * 2, { requiresReaction: true });
  const screen = await render(<Count of={double} />);
  await expect.element(screen.container).toHaveTextContent("2 pods");

  runInAction(() => box.set(2));
  await expect.element(screen.container).toHaveTextContent("4 pods");

  await screen.rerender(<Count of={computed(() => 7)} />);
  await expect.element(screen.container).toHaveTextContent("7 pods");
  // The subscription to the former value has ended, so nothing observes the box any more.
  expect(getObserverTree(box).observers).toBeUndefined();
  expect(warn).not.toHaveBeenCalled();
});

it("useTracked leaves it to a scheduler when to draw", async () => {
  const box = observable.box(1);
  const count = computed(() => box.get());
  const waiting: (() => void)[] = [];
  const schedule = (run: () => void) => waiting.push(run);
  const Scheduled = () => useTracked(count, schedule);
  const screen = await render(<Scheduled />);

  // The first run of the autorun waits here as well. Only once it has read the box can the change
  // to 2 queue another.
  waiting.shift()?.();
  runInAction(() => box.set(2));
  expect(screen.container.textContent).toBe("1");

  waiting.shift()?.();
  await expect.element(screen.container).toHaveTextContent("2");
});

it.each([
  [<b key="b">bold</b>, true],
  [["text", undefined, [<b key="b">bold</b>, 0]], true],
  [{ text: "text" }, false],
  [["text", {}], false],
])("isReactNode of %j", (value, expected) => {
  expect(isReactNode(value)).toBe(expected);
});

/*
 * Draws a component that observes a box and then waits forever, and checks that the observation
 * ends by the clock alone.
 */
import { observable, onBecomeUnobserved } from "mobx";
import { observer } from "mobx-react";
import { Suspense, use } from "react";
import { expect, it, onTestFinished, vi } from "vitest";
import { render } from "vitest-browser-react";
import { endAbandonedDrawings } from "./abandoned-drawings.ts";

it("ends what a component observed whose drawing was thrown away", async () => {
  endAbandonedDrawings();
  // Faked before the render, since the wait begins with the first drawing.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  onTestFinished(() => void vi.useRealTimers());
  const pods = observable.box(3);
  const stopWatching = vi.fn();
  onBecomeUnobserved(pods, stopWatching);
  const never = new Promise(() => {});
  const Waiting = observer(() => {
    pods.get();
    use(never);

    return null;
  });

  await render(
    <Suspense>
      <Waiting />
    </Suspense>,
  );
  expect(stopWatching).not.toHaveBeenCalled();
  // Two rounds of 10,000 ms: the first moves the drawing to those waiting longer, the second
  // disposes of its reaction.
  vi.advanceTimersByTime(20_000);
  expect(stopWatching).toHaveBeenCalled();
});

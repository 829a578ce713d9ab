/*
 * Checks that an activity can't be started or stopped out of turn, and that one bound to two
 * moments follows them. The first two tests use the guard by itself, once with a stopper given at
 * once and once with a promised one; the last goes through a container.
 */
import { expect, it, vi } from "vitest";
import type { Runnable } from "#core/application/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import { getInjectionToken } from "#core/container/injection-token.ts";
import { getStartableStoppable, getTemporalStartableStoppable } from "./contracts.ts";

it("stops what each start has started", () => {
  const events: string[] = [];
  // Numbers the starts, so that the events show each stop using the stopper of its own start.
  let run = 0;

  const activity = getStartableStoppable("some-activity", () => {
    run += 1;
    const name = `run ${run}`;
    events.push(name);

    return () => events.push(`${name} stopped`);
  });

  expect(() => activity.stop()).toThrow(
    'Tried to stop "some-activity", but it is already stopped.',
  );

  activity.start();
  expect(activity.started).toBe(true);
  expect(() => activity.start()).toThrow(
    'Tried to start "some-activity", but it is already started.',
  );

  activity.stop();
  activity.start();
  activity.stop();
  expect(activity.started).toBe(false);
  expect(events).toEqual(["run 1", "run 1 stopped", "run 2", "run 2 stopped"]);
});

it("lets nobody start or stop what is still starting", async () => {
  const activity = getStartableStoppable("some-activity", async () => () => {});
  // The stopper comes as a promise, so the activity is "starting" until that resolves. The calls
  // below throw at once instead of rejecting.
  const starting = activity.start();

  expect(activity.started).toBe(false);
  expect(() => activity.start()).toThrow(
    'Tried to start "some-activity", but it was already starting.',
  );
  expect(() => activity.stop()).toThrow('Tried to stop "some-activity", but it was starting.');

  await starting;
  expect(activity.started).toBe(true);
});

it("lasts from one moment to another", async () => {
  const openingToken = getInjectionToken<Runnable>({ id: "opening" });
  const closingToken = getInjectionToken<Runnable>({ id: "closing" });
  const stop = vi.fn();
  const start = vi.fn(async () => stop);
  const di = createContainer("test");
  di.register(
    getTemporalStartableStoppable({
      id: "some-activity",
      getStartAndGetStopper: () => start,
      whenToStart: openingToken,
      whenToStop: closingToken,
    }),
  );

  // Closing before opening must pass quietly, although `stop` on its own would throw here.
  await di.inject(closingToken).run();
  expect(stop).not.toHaveBeenCalled();

  await di.inject(openingToken).run();
  expect(start).toHaveBeenCalledOnce();

  await di.inject(closingToken).run();
  expect(stop).toHaveBeenCalledOnce();
});

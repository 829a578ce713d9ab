/*
 * Checks how turns pass between two conversations and an MCP client, under fake time. `act` runs a
 * named action, and `done` gets the name once that action has finished, so its order shows who
 * drove when. `conclusions` collects what `onEnd` was told.
 */
import { beforeEach, expect, it, vi } from "vitest";
import type { AskAiFunctionCall } from "#core/ask-ai-functions/contracts.ts";
import { advanceFakeTime, flushPromises, useFakeTime } from "#testing/time.ts";
import type { DrivingTurns } from "./contracts.ts";
import { type Conclusion, createDrivingTurns, gracePeriod } from "./turns.ts";

const anna = { conversation: { id: "anna" } };
const ben = { mcpClient: { id: "ben", name: "Ben" } };
const carla = { conversation: { id: "carla" } };

let turns: DrivingTurns;
let conclusions: Conclusion[];
let done: string[];

beforeEach(() => {
  useFakeTime();
  conclusions = [];
  done = [];
  turns = createDrivingTurns({
    terminalSessionOf: ({ id }) => `terminal of ${id}`,
    onBegin: vi.fn(),
    onEnd: (conclusion) => conclusions.push(conclusion),
  });
});

/**
 * Without milliseconds no timer is involved, so flushing promises is enough for the action to
 * finish.
 */
const act = (call: AskAiFunctionCall, name: string, milliseconds = 0) => {
  const acting = turns.run(call, async () => {
    if (milliseconds > 0) {
      await new Promise((resolve) => setTimeout(resolve, milliseconds));
    }

    done.push(name);
  });
  // Some are only there to be refused.
  acting.catch(() => {});

  return acting;
};

it("lets others wait until a driver has been quiet for a while, and then one of them after the other", async () => {
  void act(anna, "a1", 1_000);
  void act(anna, "a2", 2_000);
  void act(ben, "b1");
  void act(carla, "c1");
  void act(ben, "b2");
  // Drivers are counted, not calls: two calls of Ben and one of Carla make 2.
  expect(turns.waiting.get()).toBe(2);

  // Both calls of Anna run side by side, so the last ends at 2,000 ms. The third then clears the
  // grace timer, and it starts anew when that call ends, still at 2,000 ms.
  await advanceFakeTime(2_000);
  void act(anna, "a3");
  await advanceFakeTime(gracePeriod - 1);
  expect(done).toEqual(["a1", "a2", "a3"]);

  await advanceFakeTime(1);
  expect(done).toEqual(["a1", "a2", "a3", "b1", "b2"]);
  expect(conclusions).toMatchObject([{ by: "quiet", ...anna }]);

  // Carla is still waiting, so her conclusion changes nothing. Ben's ends his turn and hands it to
  // her.
  turns.conclude(carla, "not its turn");
  turns.conclude(ben, "All is well");
  await flushPromises();
  expect(done.at(-1)).toBe("c1");
  expect(conclusions.at(-1)).toMatchObject({ by: "tool", message: "All is well" });
});

it("hands the window back at once, and refuses who was there until he is allowed again", async () => {
  const deaf = act(anna, "a1", 60_000);
  const waiting = act(ben, "b1");

  turns.stop();

  await expect(deaf).rejects.toThrow("The user stopped you");
  await expect(waiting).rejects.toThrow('"Let AI tools see and drive Ostrel" off and on again');
  await expect(act(anna, "a2")).rejects.toThrow('"Allow AI to access UI" off and on again');
  expect(turns.current.get()).toBeUndefined();
  expect(conclusions).toMatchObject([{ by: "user", ...anna }]);

  void act(carla, "c1");
  await advanceFakeTime(0);
  // Carla's call has ended and nobody waits, so her turn ends here without the grace period, and
  // Anna can begin at once.
  turns.endWhileIdle();
  turns.allowAgain(anna.conversation);
  void act(anna, "a3");
  await advanceFakeTime(0);
  expect(done).toEqual(["c1", "a3"]);
  await expect(act(ben, "b2")).rejects.toThrow("stopped");
  // The id is new, but the name is held back as well, so he is still refused.
  const benOnceMore = { mcpClient: { id: "another connection", name: "Ben" } };
  await expect(act(benOnceMore, "b2")).rejects.toThrow("stopped");

  turns.allowAllAgain();
  turns.conclude(anna);
  await act(ben, "b3");
  expect(done.at(-1)).toBe("b3");
});

it("does no more for who has cancelled his call or left, and lets others go on at once", async () => {
  const cancelling = new AbortController();
  const { signal } = cancelling;
  const acting = act({ ...anna, signal }, "a1", 60_000);
  const waiting = act({ ...ben, signal }, "b1");
  void act(carla, "c1");

  // One signal serves both calls: it ends Anna's turn without a grace period and takes Ben out of
  // the queue, which leaves Carla next.
  cancelling.abort();
  await expect(acting).rejects.toThrow("abort");
  await expect(waiting).rejects.toThrow("abort");
  await flushPromises();
  expect(done).toEqual(["c1"]);

  void act(ben, "b2");
  // Anna has no turn any more, so Carla keeps hers and Ben waits on.
  turns.leave(anna);
  await flushPromises();
  expect(done).toEqual(["c1"]);
  turns.leave(carla);
  await flushPromises();
  expect(done).toEqual(["c1", "b2"]);
});

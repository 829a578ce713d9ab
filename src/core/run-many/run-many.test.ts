/*
 * Checks both ways of running a token, the decorators and the immediate listener against a real
 * container with the run-many feature. Runnables built by one helper write to a shared list of
 * events, and the order of that list is what most tests compare. The container and the list are
 * new for each test, so nothing kept for a parameter carries over.
 */
import { setTimeout } from "node:timers/promises";
import { runInAction } from "mobx";
import { beforeEach, describe, expect, it } from "vitest";
import type { Runnable } from "#core/application/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import type { Container } from "#core/container/di.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getInjectionToken } from "#core/container/injection-token.ts";
import {
  getRunnableImmediateListenerInjectionToken,
  runManyDecoratorInjectionToken,
  runManyInjectionToken,
  runManySyncInjectionToken,
  runnableDecoratorInjectionToken,
} from "./contracts.ts";
import { runManyFeature } from "./feature.ts";

const morningInjectionToken = getInjectionToken<Runnable<string | undefined>>({ id: "morning" });
const eveningInjectionToken = getInjectionToken<Runnable<string | undefined>>({ id: "evening" });

describe("runnables", () => {
  let di: Container;
  let events: string[];

  beforeEach(() => {
    di = createContainer("some-container");
    registerFeature(di, runManyFeature);
    events = [];
  });

  type Options = {
    readonly token?: typeof morningInjectionToken;
    readonly run?: () => unknown;
    /** A function, so that runnables can name each other. */
    readonly getRunAfter?: () => NonNullable<Runnable["runAfter"]>;
  };

  // Makes a runnable that notes its start and end around the given work. Its run is async, so the
  // start is noted within the call, but the end comes at the earliest in a later microtask.
  const getRunnable = (
    id: string,
    { token = morningInjectionToken, run = () => {}, getRunAfter = () => [] }: Options = {},
  ) =>
    getInjectable({
      id,
      injectionToken: token,
      // getRunAfter is called only when the container makes the runnable. By then constants
      // declared further down have their values, which the cycle of b and c below needs.
      instantiate: (): Runnable<string | undefined> => ({
        run: async () => {
          events.push(`${id} starts`);
          await run();
          events.push(`${id} ends`);
        },
        runAfter: getRunAfter(),
      }),
    });

  it("start together, each after its predecessors, and only once for each parameter", async () => {
    // The 5 ms keep a busy long enough for d to end first, which shows that d does not wait for
    // it. The undefined beside a in c's list is skipped.
    const a = getRunnable("a", { run: () => setTimeout(5) });
    di.register(
      getRunnable("b", { getRunAfter: () => a }),
      getRunnable("c", { getRunAfter: () => [undefined, a] }),
      a,
      getRunnable("d"),
    );
    const run = di.inject(runManyInjectionToken)(morningInjectionToken);

    // Both calls are under way at once and share the executions, so four runnables give eight
    // events and not sixteen.
    await Promise.all([run("monday"), run("monday")]);
    expect(events).toEqual([
      ...["a starts", "d starts", "d ends", "a ends"],
      ...["b starts", "c starts", "b ends", "c ends"],
    ]);

    // The same parameter finds the kept executions, so the count stays at 8.
    await run("monday");
    expect(events).toHaveLength(8);

    // Another parameter makes another key for each runnable: 8 more events, 16 in all.
    await run("tuesday");
    expect(events).toHaveLength(16);
  });

  it("do not run after a predecessor that failed, and fail the run", async () => {
    const a = getRunnable("a", {
      run: () => {
        throw new Error("rain");
      },
    });
    // b waits for a and is never started once a rejects. c has no predecessor, so the failure does
    // not keep it from ending.
    di.register(a, getRunnable("b", { getRunAfter: () => a }), getRunnable("c"));

    await expect(di.inject(runManyInjectionToken)(morningInjectionToken)("")).rejects.toThrow(
      "rain",
    );
    expect(events).toEqual(["a starts", "c starts", "c ends"]);
  });

  describe("that cannot run in any order", () => {
    // Belongs to the evening token, so it is never in the morning list, but it can still be named
    // as a predecessor.
    const stranger = getRunnable("x", { token: eveningInjectionToken });

    it.each([
      {
        title: "with a cycle",
        getRunnables: () => {
          // a has no predecessor and gives the check a place to start. From there the path grows
          // to a, b, c and meets b again, which is the cycle in the message.
          const a = getRunnable("a");
          const b = getRunnable("b", { getRunAfter: () => [a, c] });
          const c = getRunnable("c", { getRunAfter: () => b });

          return [a, b, c];
        },
        message: 'Cycle in runnable graph: "a" -> "b" -> "c" -> "b"',
      },
      {
        title: "after one of another token only",
        // Nothing here has an empty runAfter, so the check reaches no runnable at all. The first
        // one left over is b, which is in the list, hence this message and not the next one.
        getRunnables: () => [getRunnable("b", { getRunAfter: () => stranger })],
        message:
          'Runnable "b" is unreachable for injection token "morning": run afters "x" are a part of different injection tokens.',
      },
      {
        title: "after one of another token, too",
        // Here b is reached through a, so only x is left over. It is known merely as a predecessor
        // and not found in the morning list.
        getRunnables: () => {
          const a = getRunnable("a");

          return [a, getRunnable("b", { getRunAfter: () => [a, stranger] })];
        },
        message: 'Runnable "x" is not part of the injection token "morning"',
      },
    ])("are refused $title", async ({ getRunnables, message }) => {
      // The stranger is registered in every case, since its metadata is injected when the
      // predecessors are collected.
      di.register(stranger, ...getRunnables());

      await expect(di.inject(runManyInjectionToken)(morningInjectionToken)("")).rejects.toThrow(
        new Error(message),
      );
      // The same refusal leaves the synchronous run as a thrown error, where the other run rejects
      // its promise.
      expect(() => di.inject(runManySyncInjectionToken)(morningInjectionToken)("")).toThrow(
        new Error(message),
      );
      // The check comes before the first run, so not even a, which could run, has started.
      expect(events).toEqual([]);
    });
  });

  it("run within the call when they must, each once and after all its predecessors", () => {
    const a = getRunnable("a");
    const b = getRunnable("b", { getRunAfter: () => a });
    // Registered so that order matters: c and b have to wait, d runs, then a. Finishing a looks at
    // the waiting ones again, where c still lacks b, b runs, and finishing b lets c run.
    di.register(getRunnable("c", { getRunAfter: () => [a, b] }), b, getRunnable("d"), a);
    const run = di.inject(runManySyncInjectionToken)(morningInjectionToken);

    run("");
    // No ends yet, because they are noted only after an await and the test has not given up
    // control.
    expect(events).toEqual(["d starts", "a starts", "b starts", "c starts"]);

    run("");
    // The synchronous run keeps nothing between calls, so the same parameter runs c a second time.
    expect(events.filter((event) => event === "c starts")).toHaveLength(2);
  });

  it("let an error out of a synchronous run, which ends there", () => {
    const a = getInjectable({
      id: "a",
      injectionToken: morningInjectionToken,
      // Not built by the helper, whose async run would turn the error into a rejected promise that
      // a synchronous run does not look at.
      instantiate: () => ({
        run: () => {
          throw new Error("rain");
        },
      }),
    });
    di.register(getRunnable("b", { getRunAfter: () => a }), a, getRunnable("c"));

    expect(() => di.inject(runManySyncInjectionToken)(morningInjectionToken)("")).toThrow("rain");
    // b was waiting for a, and c comes after a in the list, so the error ends the run before
    // either of them.
    expect(events).toEqual([]);
  });

  it("are decorated one by one and as a whole, the last decorator outermost", async () => {
    const getDecorator =
      (name: string) => (run: (parameter: unknown) => unknown) => async (parameter: unknown) => {
        events.push(`${name} before ${parameter}`);
        await run(parameter);
        events.push(`${name} after ${parameter}`);
      };

    // The inner decorator is registered first and wraps the run first; the outer one then wraps
    // the result and so speaks first and last.
    di.register(
      getRunnable("a"),
      getInjectable({
        id: "inner",
        injectionToken: runManyDecoratorInjectionToken,
        instantiate: (_, token) => getDecorator(`inner ${token.id}`),
      }),
      getInjectable({
        id: "outer",
        injectionToken: runManyDecoratorInjectionToken,
        instantiate: () => getDecorator("outer"),
      }),
      getInjectable({
        id: "each",
        injectionToken: runnableDecoratorInjectionToken,
        instantiate: (_, { runnableId, token }) => getDecorator(`${runnableId} of ${token.id}`),
      }),
    );

    await di.inject(runManyInjectionToken)(morningInjectionToken)("monday");
    expect(events).toEqual([
      ...["outer before monday", "inner morning before monday", "a of morning before monday"],
      ...["a starts", "a ends"],
      ...["a of morning after monday", "inner morning after monday", "outer after monday"],
    ]);
  });

  it("run as soon as they are registered while somebody listens for them", () => {
    const listener = di.inject(getRunnableImmediateListenerInjectionToken)(morningInjectionToken);
    const b = getRunnable("b");
    di.register(getRunnable("a"), b);

    listener.start("");
    // Starting the listener runs what is there already, within the call.
    expect(events).toEqual(["a starts", "b starts"]);

    di.register(getRunnable("c"));
    // The reaction waits for the end of the action and sees both changes as one. b runs again
    // since the container makes another instance, which the listener has not seen.
    runInAction(() => {
      di.deregister(b);
      di.register(b);
    });
    expect(events.filter((event) => event.endsWith("starts")).slice(2)).toEqual([
      "c starts",
      "b starts",
    ]);

    // Without the reaction, d is registered but nothing runs it.
    listener.stop();
    di.register(getRunnable("d"));
    expect(events).not.toContain("d starts");
  });
});

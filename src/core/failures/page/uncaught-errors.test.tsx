/*
 * Checks that errors which nothing caught are logged, told to the user and sent as telemetry,
 * whether they come from a thrown error, a rejected promise or a MobX reaction. The test registers
 * its own receivers for the three, starts the listening, causes the failures one after another and
 * compares what arrived. It ends by stopping the listening and failing once more in a reaction.
 */
import { observable, reaction, runInAction } from "mobx";
import { expect, it, vi } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import { type LogEntry, loggerTransportInjectionToken } from "#core/logging/contracts.ts";
import { sendErrorTelemetryEventInjectionToken } from "#core/telemetry/contracts.ts";
import { tellOfFailureInjectionToken } from "../contracts.ts";
import { rendererUncaughtErrorLoggingFeature } from "./feature.ts";
import { hearingOfUncaughtErrors } from "./uncaught-errors.ts";

/**
 * MobX catches what a reaction throws and passes it to its own error handlers, so `runInAction`
 * returns normally here and the error never becomes an `error` event of the window.
 */
const failOnChange = (error: Error) => {
  const trigger = observable.box(0);
  reaction(
    () => trigger.get(),
    () => {
      throw error;
    },
  );
  runInAction(() => trigger.set(1));
};

it("logs and tells what nothing else caught, reactions only until the window closes", async () => {
  // Keeps the expected errors out of the output of the test.
  vi.spyOn(console, "error").mockReturnValue();
  const entries: LogEntry[] = [];
  const send = vi.fn(async () => {});
  const told: string[] = [];

  const di = createContainer("window");
  registerFeature(di, rendererUncaughtErrorLoggingFeature);
  di.register(
    getInjectable2({
      id: "memory",
      injectionToken: loggerTransportInjectionToken,
      instantiate: () => () => ({
        level: "info" as const,
        log: (entry) => void entries.push(entry),
      }),
    }),
    getInjectable2({
      id: "send",
      injectionToken: sendErrorTelemetryEventInjectionToken,
      instantiate: () => () => send,
    }),
    getInjectable2({
      id: "tell",
      injectionToken: tellOfFailureInjectionToken,
      instantiate: () => () => (_error, failure) => void told.push(failure.whatFailed("Flux")),
    }),
  );
  await di.inject(hearingOfUncaughtErrors.start).run();

  const [thrown, rejected, inReaction] = ["a", "b", "c"].map((message) => new Error(message));
  // Thrown from a timer, the error has no caller that could catch it and reaches the window.
  // Thrown directly, it would fail the test.
  setTimeout(() => {
    throw thrown;
  });
  // Waiting for each entry before causing the next failure fixes the order that is compared below.
  await expect.poll(() => entries.length).toBe(1);
  void Promise.reject(rejected);
  await expect.poll(() => entries.length).toBe(2);
  failOnChange(inReaction as Error);
  // This message must leave no trace: five failures are caused up to here, yet four are logged,
  // told and sent.
  const postponed = "ResizeObserver loop completed with undelivered notifications.";
  dispatchEvent(new ErrorEvent("error", { message: postponed }));
  // An event without an error object, for which the message itself is logged.
  dispatchEvent(new ErrorEvent("error", { message: "Script error." }));

  expect(entries.map(({ message, data }) => [message, ...data])).toEqual([
    ["Uncaught error in renderer process", thrown],
    ["Unhandled promise rejection in renderer process", rejected],
    ["Uncaught error in a MobX reaction in renderer process", inReaction],
    ["Uncaught error in renderer process", "Script error."],
  ]);
  expect(told).toEqual([
    "An error in Flux was not caught.",
    "A promise in Flux was rejected, and nothing handled it.",
    "An error in Flux was not caught.",
    "An error in Flux was not caught.",
  ]);
  expect(send).toHaveBeenCalledTimes(4);
  expect(send).toHaveBeenNthCalledWith(
    3,
    inReaction,
    { name: "renderer", action: "reaction-error", userInteraction: false },
    { once: true },
  );

  // Now the sending fails as well. The count goes from 4 to 6: one entry for the error and one
  // more for the failed sending. That there are 5 sends and not 6 shows that a failure to send
  // isn't sent in turn, which could go on without end.
  send.mockRejectedValueOnce(new Error("offline"));
  dispatchEvent(new ErrorEvent("error", { message: "Script error." }));
  await expect.poll(() => entries.length).toBe(6);
  expect(send).toHaveBeenCalledTimes(5);

  await di.inject(hearingOfUncaughtErrors.stop).run();
  // After the stop, an error in a reaction adds no seventh entry.
  failOnChange(new Error("while closing"));

  expect(entries).toHaveLength(6);
});

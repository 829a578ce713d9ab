/*
 * Runs telemetry through a connected main process and window, against a local web service that
 * records what it is sent. `start` builds this set-up for each test, and the tests then compare
 * what the service, the log and the broadcast channel got. Delivery is asynchronous, so
 * expectations about sent events mostly poll with `vi.waitFor`.
 */
import { mkdir, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { setTimeout } from "node:timers/promises";
import { observable, runInAction } from "mobx";
import { expect, it, onTestFinished, vi } from "vitest";
import {
  ostrelIdDecodedTokenInjectionToken,
  ostrelIdUserIdInjectionToken,
} from "#core/account/contracts.ts";
import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import type { Container } from "#core/container/di.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getMessageChannelListenerInjectable } from "#core/messaging/contracts.ts";
import {
  attributionOfErrorInjectionToken,
  isTelemetryEnabledReactiveInjectionToken,
  sendErrorTelemetryEventInjectionToken,
  sendRemainingTelemetryInjectionToken,
  sendTelemetryEventInjectionToken,
  setTelemetryEnabledInjectionToken,
  type TelemetryEvent,
  telemetryBroadcastChannel,
  tellTelemetryInjectionToken,
  withAsyncResultTelemetryInjectionToken,
  withTelemetryForErrorInjectionToken,
} from "#core/telemetry/contracts.ts";
import { result } from "#core/utilities/results/result.ts";
import { fsMainFeature } from "#storage/file-system/main/feature.ts";
import { persistedStateForMainFeature } from "#storage/persisted-state/main/feature.ts";
import { migrateInjectionToken } from "#storage/persisted-state/migrations/contracts.ts";
import { persistedStateForRendererFeature } from "#storage/persisted-state/page/feature.ts";
import { startWebService } from "#test/services/start-web-service.ts";
import { connectProcesses } from "#testing/main/connected-processes.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { substitute } from "#testing/overrides.ts";
import { recordLog } from "#testing/record-log.ts";
import { telemetryMainFeature } from "./main/feature.ts";
import { telemetryRendererFeature } from "./page/feature.ts";

/**
 * The event that tests vary by spreading it. It counts as a user interaction, which is what gets
 * it logged.
 */
const clicked: TelemetryEvent = { name: "menu", action: "clicked", userInteraction: true };

/**
 * Makes a fresh user data folder, service and pair of processes for one test, and returns them
 * with the arrays that record logs and broadcasts. Those arrays go on filling while the test runs.
 */
const start = async ({
  formerSetting,
  answer,
  prepare = () => {},
}: {
  /**
   * The content of the preferences file of the former extension. Without it no file is written,
   * and telemetry starts out allowed.
   */
  readonly formerSetting?: object;
  /**
   * Decides how the service answers, for tests in which the answer or its absence matters.
   */
  readonly answer?: Parameters<typeof startWebService>[0];
  readonly prepare?: (di: Container) => void;
} = {}) => {
  const userData = await createTemporaryFolder();
  const service = await startWebService(answer);
  onTestFinished(service.stop);
  // Key and address are set before the processes are connected, so that the analytics client is
  // made with the local service as its target.
  vi.stubEnv("OSTREL_ANALYTICS_WRITE_KEY", "some-key");
  vi.stubEnv("OSTREL_ANALYTICS_ADDRESS", service.address);
  const userId = observable.box<string>();
  const logged: string[] = [];
  const broadcast: string[] = [];

  // The file has to be there before the processes start, as the setting is loaded from storage
  // only once.
  if (formerSetting) {
    const folder = join(userData, "extension-store", "telemetry-ostrel-extension");
    await mkdir(folder, { recursive: true });
    await writeFile(join(folder, "preferences-store.json"), JSON.stringify(formerSetting));
  }

  const { main, window } = await connectProcesses({
    main: [fsMainFeature, persistedStateForMainFeature, telemetryMainFeature],
    window: [persistedStateForRendererFeature, telemetryRendererFeature],
    // The common substitutes come first and the test's own preparation last.
    prepare: (di) => {
      substitute(di, directoryForUserDataInjectionToken, Promise.resolve(userData));
      // The box starts out undefined, which stands for nobody being signed in. Tests sign somebody
      // in by setting it.
      substitute(di, ostrelIdUserIdInjectionToken, userId as never);
      substitute(di, ostrelIdDecodedTokenInjectionToken, observable.box({}) as never);
      prepare(di);
    },
  });
  // Only main's log at the level "info" is recorded, which is where user interactions turn up.
  recordLog(main, logged, "info");
  window.register(
    getMessageChannelListenerInjectable({
      id: "record",
      channel: telemetryBroadcastChannel,
      getHandler:
        () =>
        ({ action }) =>
          broadcast.push(action),
    }),
  );

  // One request can carry several events in its `batch`, so the batches are flattened before they
  // are filtered by type. Requests are read anew at each call, which lets `vi.waitFor` see those
  // that arrive later.
  const getSent = (type: string) =>
    service.requests
      .flatMap(({ body }) => JSON.parse(body).batch as readonly Record<string, never>[])
      .filter((sent) => sent.type === type);

  return {
    main,
    window,
    service,
    userId,
    logged,
    broadcast,
    getSent,
    getTracked: () => getSent("track"),
  };
};

// Covers the way from a window through main to the service, with the defaults that are added and
// the `params` that override them.
it("sends what windows tell, with who and what they are", async () => {
  const { window, userId, getTracked, broadcast } = await start();
  const tell = window.inject(tellTelemetryInjectionToken);

  tell({ ...clicked, params: { category: "own", item: 3 } });
  // The broadcast shows that the first event has got through. Without this wait the user id could
  // be set too early, and the first event would carry it as well.
  await vi.waitFor(() => expect(broadcast).toEqual(["clicked"]));
  runInAction(() => userId.set("anna"));
  tell({ ...clicked, action: "" });

  await vi.waitFor(() => expect(getTracked()).toHaveLength(2));
  expect(getTracked()).toMatchObject([
    {
      event: "menu clicked",
      properties: { category: "own", item: 3, userInteraction: true, $appVersion: "1.0.0" },
    },
    { event: "menu ", userId: "anna", properties: { category: "menu" } },
  ]);
  // `toMatchObject` ignores additional properties, so the absence of a user id needs an
  // expectation of its own.
  expect(getTracked()[0]).not.toHaveProperty("userId");
});

// Signing in sends an "identify" without any event being told. After the refusal another sign-in
// must add none.
it("tells who signs in, and only while the user allows telemetry", async () => {
  const { main, userId, getSent } = await start();
  const setEnabled = await main.inject(setTelemetryEnabledInjectionToken);

  runInAction(() => userId.set("anna"));
  await vi.waitFor(() => expect(getSent("identify")).toMatchObject([{ userId: "anna" }]));
  setEnabled(false);
  // The change has to reach main's observable before the next sign-in, or "berta" might still be
  // sent under the old decision.
  await vi.waitFor(() =>
    expect(main.inject(isTelemetryEnabledReactiveInjectionToken).get()).toBe(false),
  );
  runInAction(() => userId.set("berta"));
  // There is nothing to wait for when nothing should be sent, so a fixed pause gives an unwanted
  // "identify" the time to arrive.
  await setTimeout(50);

  expect(getSent("identify")).toHaveLength(1);
});

// Logging and sending are decided separately: the log depends on `userInteraction`, sending on the
// user's decision. The first event is logged but not sent, the second is sent but not logged.
it("drops what happens while the user forbids telemetry, and logs what he did all the same", async () => {
  const { main, window, logged, getTracked } = await start({ formerSetting: { enabled: false } });
  const setEnabled = await window.inject(setTelemetryEnabledInjectionToken);
  const tell = window.inject(tellTelemetryInjectionToken);

  tell(clicked);
  // The log entry proves that the first event was handled while telemetry was still forbidden.
  // Only then is it allowed.
  await vi.waitFor(() => expect(logged).toContain("menu clicked"));
  setEnabled(true);
  await vi.waitFor(() =>
    expect(main.inject(isTelemetryEnabledReactiveInjectionToken).get()).toBe(true),
  );
  tell({ ...clicked, action: "opened", userInteraction: false });

  // The list has to match as a whole, so this also shows that "menu clicked" wasn't kept and sent
  // later.
  await vi.waitFor(() => expect(getTracked()).toMatchObject([{ event: "menu opened" }]));
  expect(logged).not.toContain("menu opened");
});

// A rejecting migration makes the load of the setting fail. Sending then stays off, as it does for
// a refusal.
it("logs what the user does also when his decision can't be read, and sends nothing", async () => {
  const { main, logged, getTracked } = await start({
    prepare: (di) =>
      substitute(
        di,
        migrateInjectionToken,
        Promise.resolve(() => Promise.reject(new Error("no migrations"))),
      ),
  });

  // Called directly in main, so no message has to travel: the log is expected right after the
  // call, without waiting.
  const [send] = await Promise.all(main.injectMany(sendTelemetryEventInjectionToken));
  send?.(clicked);

  expect(logged).toContain("menu clicked");
  expect(getTracked()).toEqual([]);
});

// Each row gives a name, the service's answer and the bounds of the time in ms that closing may
// take. In the second row closing has to go on by itself after about 2000 ms, and the bounds of
// 1900 and 2500 leave room for inexact timers.
it.each([
  ["the service answers", () => ({}), 0, 1500],
  ["2 seconds have gone", () => undefined, 1900, 2500],
])("lets the application close once %s", async (_when, answer, atLeast, atMost) => {
  const { main, getTracked } = await start({ answer });
  main.inject(tellTelemetryInjectionToken)(clicked);
  const startedAt = Date.now();

  // Flushes what is still queued. The event has to reach the service in both rows, even when the
  // wait for the answer is given up.
  await main.inject(sendRemainingTelemetryInjectionToken)();

  expect(getTracked()).toHaveLength(1);
  expect(Date.now() - startedAt).toBeGreaterThanOrEqual(atLeast);
  expect(Date.now() - startedAt).toBeLessThan(atMost);
});

// With `once`, errors are told apart by their name and not by their message: two TypeErrors make
// one event, and the thrown string makes a second one with the name "string".
it("tells of an error once, with where it comes from", async () => {
  const { window, getTracked } = await start();
  // Two of these go into the same container, so each gets an id of its own.
  const attribute = (instance: () => Promise<Record<string, string>>) =>
    getInjectable({
      id: `attribution-${Math.random()}`,
      injectionToken: attributionOfErrorInjectionToken,
      instantiate: () => instance,
    });
  // One attribution fails and the other answers. The failing one must neither stop the event nor
  // take away what the other contributes.
  window.register(
    attribute(() => Promise.reject(new Error("unknown"))),
    attribute(async () => ({ extensionName: "x" })),
  );
  const [send] = window.injectMany(sendErrorTelemetryEventInjectionToken);
  const event = { name: "renderer", action: "uncaught-error", userInteraction: false };

  // Each call is awaited before the next, so the first TypeError is already noted when the second
  // comes.
  await send?.(new TypeError("some"), event, { once: true });
  await send?.(new TypeError("other"), event, { once: true });
  await send?.("text", event, { once: true });

  await vi.waitFor(() => expect(getTracked()).toHaveLength(2));
  expect(getTracked().map(({ properties }) => properties)).toMatchObject([
    { errorName: "TypeError", extensionName: "x" },
    { errorName: "string", extensionName: "x" },
  ]);
});

// Four calls make three events: both outcomes of `install`, and the one rejection for which the
// callback returns an event.
it("makes events of what functions do", async () => {
  const { window, getTracked } = await start();
  const withResultTelemetry = await window.inject(withAsyncResultTelemetryInjectionToken);
  // The callback gets the error and the arguments of the failed call. For a message other than
  // "told" it returns false, and nothing is sent.
  const withErrorTelemetry = await window.inject(withTelemetryForErrorInjectionToken)({
    getTelemetryEvent: ({ message }: Error, [argument]) =>
      message === "told" && { ...clicked, params: { argument } },
  });
  // The outcome is appended to the action: "install" becomes "install-success" or "install-error".
  const install = withResultTelemetry({ name: "", action: "install", userInteraction: true });
  const fail = withErrorTelemetry(async (message: string) => Promise.reject(new Error(message)));

  await install(async () => result.ok())();
  await install(async () => result.error("failed"))();
  // The wrapper only watches: the caller still gets the original rejection, whether or not an
  // event came of it.
  await expect(fail("told")).rejects.toThrow("told");
  await expect(fail("untold")).rejects.toThrow("untold");

  await vi.waitFor(() => expect(getTracked()).toHaveLength(3));
  expect(getTracked()).toMatchObject([
    { event: "app install-success" },
    { event: "app install-error" },
    { event: "menu clicked", properties: { argument: "told" } },
  ]);
});

/*
 * Tests the application stub with a small feature of its own, whose request handler in main joins
 * two injectables into a greeting. What a test overrides, registers or writes to files has to
 * outlast a restart. The last two tests show a single container without the stub, and a stub
 * without a window.
 */
import { expect, it } from "vitest";
import { getFeature } from "#core/container/features/feature.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { getGlobalOverride, getTestUtilRunnableForOverrides } from "#core/container/substitutes.ts";
import {
  getMessageChannel,
  getMessageChannelListenerInjectable,
  getRequestChannel,
  getRequestChannelListenerInjectable,
  requestFromChannelInjectionToken,
  sendMessageToChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { result } from "#core/utilities/results/result.ts";
import {
  readFileSyncInjectable,
  writeFileAtomicallyInjectable,
} from "#storage/file-system/contracts.ts";
import { getApplicationStubForTesting } from "./application-stub.ts";
import { getMainDiForUnitTesting } from "./substitute-containers.ts";

const userChannel = getRequestChannel<void, string>("user");
const newsChannel = getMessageChannel<string>("news");

/**
 * "root" is the real value and "somebody" the global override, so a result shows which of them was
 * used.
 */
const userInjectable = getInjectable({
  id: "user",
  causesSideEffects: true,
  instantiate: () => "root",
});
/**
 * Has no global override, unlike the user, so that a test can replace it by hand.
 */
const greetingInjectable = make("greeting", () => "Good morning");

const userFeature = getFeature({
  id: "user-feature",
  register: (di) =>
    di.register(
      userInjectable,
      greetingInjectable,
      getRequestChannelListenerInjectable({
        channel: userChannel,
        // Injects at each request, not when the handler is made.
        getHandler: (scope) => () =>
          `${scope.inject(greetingInjectable)}, ${scope.inject(userInjectable)}`,
      }),
      getTestUtilRunnableForOverrides({
        globalOverrides: [getGlobalOverride(userInjectable, () => "somebody")],
      }),
    ),
  dependencies: [messagingFeature],
});

it("starts again as the test has made it", async () => {
  // The containers are taken once and used after the restart as well, so they have to go on
  // working.
  const { mainDi, rendererDi, startApplication, restartApplication } = getApplicationStubForTesting(
    { mainFeatures: [userFeature], rendererFeatures: [messagingFeature] },
  );
  const heard: string[] = [];
  // Made before the start and not repeated, like the listener below: the second greeting would be
  // "Good morning" if a restart dropped it.
  mainDi.override(greetingInjectable, () => "Hello");
  rendererDi.register(
    getMessageChannelListenerInjectable({
      id: "hear",
      channel: newsChannel,
      getHandler: () => (news) => heard.push(news),
    }),
  );
  // Goes both ways: a message from main to the window, then a request from the window to main.
  const use = async () => {
    mainDi.inject(sendMessageToChannelInjectionToken)(newsChannel, "rain");

    return rendererDi.inject(requestFromChannelInjectionToken)(userChannel);
  };

  await startApplication();
  expect(await use()).toBe("Hello, somebody");
  await restartApplication();
  expect(await use()).toBe("Hello, somebody");
  // One "rain" for each start. A listener lost in the restart would leave one, and one registered
  // twice by it would make three.
  expect(heard).toEqual(["rain", "rain"]);
});

it("has the same files in main and in the window, also after a restart", async () => {
  const { mainDi, rendererDi, startApplication, restartApplication } =
    getApplicationStubForTesting();
  await startApplication();
  // Written in the window only, so main can read it only if the two share their files.
  await rendererDi.inject(writeFileAtomicallyInjectable)("/notes/today.txt", "Water the plants");
  await restartApplication();

  for (const di of [mainDi, rendererDi]) {
    expect(di.inject(readFileSyncInjectable)("/notes/today.txt")).toEqual(
      result.ok("Water the plants"),
    );
  }
});

it("is not needed for what one container can show", () => {
  const di = getMainDiForUnitTesting({ additionalFeatures: [userFeature] });

  // The global override of the feature holds here too, without an application being started.
  expect(di.inject(userInjectable)).toBe("somebody");
});

it("has no window when told so", () => {
  // Kept whole, because reading `rendererDi` is what throws: taking it out of the stub here would
  // fail before the expectation.
  const stub = getApplicationStubForTesting({ rendererFeatures: null });

  expect(() => stub.rendererDi).toThrow(
    "Tried to get rendererDi but the application stub was configured to be main only",
  );
});

/*
 * Lets a watch run for an hour of fake time against answers that send no event and close after a
 * set time, and counts the requests it makes.
 */
import { expect, it } from "vitest";
import { noop } from "#core/utilities/values/defined.ts";
import { advanceFakeTime, useFakeTime } from "#testing/time.ts";
import { startWatch } from "./watch.ts";

const minute = 60_000;

it("begins anew within a second whenever a quiet connection is ended, and later and later when refused", async () => {
  useFakeTime();
  const countRequests = async (lasting: number) => {
    let requests = 0;
    const getResponse = async () => {
      requests += 1;

      return new Response(
        new ReadableStream({
          start: (controller) => void setTimeout(() => controller.close(), lasting),
        }),
      );
    };
    const stop = startWatch(
      {
        request: { getResponse } as never,
        getWatchUrl: () => "/api/v1/pods",
        getResourceVersion: () => "1",
        setResourceVersion: noop,
        fetchCurrentVersion: async () => "1",
        modifyWatchEvent: noop,
      },
      {
        logError: noop,
        logInfo: noop,
        logWarn: noop,
        setControlledTimeout: (callback, milliseconds) => {
          const timer = setTimeout(callback, milliseconds);

          return () => clearTimeout(timer);
        },
      },
      { watchId: "one" },
    );
    await advanceFakeTime(60 * minute);
    stop();

    return requests;
  };

  // An answer that lasts over five seconds counts as sound, so each round takes 61 seconds: about
  // 59 requests.
  expect(await countRequests(minute)).toBeGreaterThan(55);
  // Too short to be sound, so the delays double from 1 to 256 seconds and then stay at 300: about
  // 20 requests.
  expect(await countRequests(100)).toBeLessThan(25);
});

/*
 * Probes an address endlessly and yields after each try whether it was reached.
 */
import { make } from "#core/container/injectable.ts";
import { fetchInjectionToken, StatusCodeError } from "#core/fetch/contracts.ts";
import { delayUntilHopeInjectable } from "./delay-until-hope.ts";
import type { NetworkStatusIterator } from "./token-refresher.ts";

/** Tries again and again whether an address answers, no matter what. */
export const getNetworkStatusIteratorInjectable = make("get-network-status-iterator", (di) => {
  const fetch = di.inject(fetchInjectionToken);
  const delay = di.inject(delayUntilHopeInjectable);

  return async function* (
    url: string,
    agent: object,
    timeLimit: number,
    interval: number,
  ): NetworkStatusIterator {
    for (;;) {
      const answer = await fetch(url, { agent, signal: AbortSignal.timeout(timeLimit) });

      // An error status still proves that the network works: a 503 counts as online, a timeout
      // doesn't.
      yield { online: answer.isOk || answer.error instanceof StatusCodeError };
      // Runs only when the consumer asks for the next value, so one who stops at the first success
      // doesn't wait.
      await delay(interval);
    }
  };
});

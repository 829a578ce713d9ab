import type { Log } from "#core/logging/contracts.ts";

export const earlyRefreshPercentage = 0.02;

/** A token counts as expired 5 seconds before its end, and by then there should be another. */
const leastEarlyMs = 6_000;

/** How long before its end a token is refreshed. One that lasts only seconds is still used for half of them. */
const getEarlyMs = (expiresIn: number) =>
  Math.min(Math.max(expiresIn * earlyRefreshPercentage, leastEarlyMs), expiresIn / 2);

export type RefreshIteratorStatus = {
  readonly done: boolean;
  readonly started: boolean;
  readonly startAt: number;
  readonly expiresIn: number | undefined;
  readonly nextRefreshTime: number;
};

/** Gives new tokens each time when those before are about to expire. */
export type RefreshIterator<Tokens> = {
  readonly status: RefreshIteratorStatus;
  /** Sets in how many milliseconds the present tokens expire, also during the wait for that. */
  readonly schedule: (expiresIn: number) => void;
  readonly next: () => Promise<{ readonly value: Tokens | undefined; readonly done: boolean }>;
  readonly return: (reason: string) => Promise<void>;
};

export const createRefreshIterator = <Tokens>({
  refresh,
  delay,
  logInfo,
}: {
  readonly refresh: () => Promise<Tokens>;
  readonly delay: (milliseconds: number) => Promise<void>;
  readonly logInfo: Log | undefined;
}): RefreshIterator<Tokens> => {
  let done = false;
  let started = false;
  let startAt = Date.now();
  let expiresIn: number | undefined;
  const getNextRefreshTime = () => startAt + (expiresIn ?? 0) - getEarlyMs(expiresIn ?? 0);

  return {
    get status() {
      return { done, started, startAt, expiresIn, nextRefreshTime: getNextRefreshTime() };
    },

    schedule: (milliseconds) => {
      startAt = Date.now();
      expiresIn = milliseconds;
    },

    next: async () => {
      if (!expiresIn) {
        throw new Error(`expiresIn is ${expiresIn}`);
      }

      started = true;

      while (!done && Date.now() < getNextRefreshTime()) {
        await delay(1_000);
      }

      if (done) {
        return { value: undefined, done };
      }

      logInfo?.("TokenRefreshIterator refreshing tokens...");

      try {
        return { value: await refresh(), done };
      } catch (error) {
        if (done) {
          return { value: undefined, done };
        }

        throw error;
      }
    },

    return: async (reason) => {
      started = false;
      done = true;
      logInfo?.(`Token refresh iterator stopped by ${reason}`);
    },
  };
};

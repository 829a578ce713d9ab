/*
 * Runs the platform as a process of its own, with its clock shifted against this one, signs a user
 * in and keeps asking for tokens. Each token is used at once, so one kept for too long would show
 * up as a refused request.
 */
import { spawn } from "node:child_process";
import { createInterface } from "node:readline";
import { setTimeout } from "node:timers/promises";
import { expect, it, onTestFinished } from "vitest";
import { getUsableAccessTokenInjectionToken } from "#account/contracts.ts";
import { startAccount } from "#test/platform/start-account.ts";

const startPlatformWithClock = async (secondsAhead: number, lifetime: number) => {
  const platform = spawn(
    process.execPath,
    ["test/platform/run-platform.ts", `--clock=${secondsAhead}`, `--lifetime=${lifetime}`],
    { stdio: ["ignore", "pipe", "ignore"] },
  );
  onTestFinished(() => {
    platform.kill();
  });

  // Skips other output until a line that begins with a brace, which holds the environment as JSON.
  // If the output ends without one, the error below is thrown.
  for await (const line of createInterface(platform.stdout)) {
    if (line.startsWith("{")) {
      return JSON.parse(line) as Record<string, string>;
    }
  }

  throw new Error("The platform has not started");
};

it.each([0, 3_600, -3_600])(
  "always has a token that the platform takes, whose clock is %i seconds ahead",
  async (secondsAhead) => {
    const environment = await startPlatformWithClock(secondsAhead, 14);
    const { main, signIn } = await startAccount(environment);
    await signIn("id-of-anna");
    const getToken = main.inject(getUsableAccessTokenInjectionToken);
    const tokens = new Set<string>();
    let longestWait = 0;

    // 45 pauses of 200 ms last about nine seconds, in which at least one renewal must happen: the
    // count of distinct tokens checks that.
    for (let count = 0; count < 45; count += 1) {
      const start = performance.now();
      const token = await getToken();
      longestWait = Math.max(longestWait, performance.now() - start);
      tokens.add(token);
      const answer = await fetch(`${environment.OSTREL_PLATFORM_API}/users/anna`, {
        headers: { authorization: `Bearer ${token}` },
      });
      expect(answer.status).toBe(200);
      await setTimeout(200);
    }

    expect(tokens.size).toBeGreaterThan(1);
    // Bounds the longest wait, as an average would hide one slow renewal.
    expect(longestWait).toBeLessThan(1_000);
  },
);

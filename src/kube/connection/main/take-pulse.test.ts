/*
 * Feeds the pulse a queue of canned answers, one for each call, and compares the whole row of
 * verdicts, since a verdict depends on the etag that earlier answers left behind.
 */
import { expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { fetchFromClusterInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { substitute } from "#testing/overrides.ts";
import { takePulseInjectable } from "./take-pulse.ts";

it("calls for a closer look only when something is new", async () => {
  const di = createContainer("main");
  di.register(takePulseInjectable);
  // After "b", the 403 leaves the known etag alone, but the 401 clears it. The 502 then has
  // nothing to compare with and counts as changed because it is not ok.
  const answers = [
    new Response("{}", { headers: { etag: "a" } }),
    new Response(null, { status: 304 }),
    new Response("{}", { headers: { etag: "b" } }),
    new Response("", { status: 403 }),
    new Response("", { status: 401 }),
    new Response("", { status: 502 }),
  ];
  substitute(di, fetchFromClusterInjectionToken, async () => {
    const answer = answers.shift();

    if (!answer) {
      throw new Error("no answer");
    }

    return answer;
  });
  const takePulse = di.inject(takePulseInjectable, "prod");
  const pulses: string[] = [];

  // The seventh call finds the queue empty and throws, which becomes "silent" and ends the loop.
  while (pulses.at(-1) !== "silent") {
    pulses.push(await takePulse(new AbortController().signal));
  }

  expect(pulses).toEqual(["same", "same", "changed", "same", "changed", "changed", "silent"]);
});

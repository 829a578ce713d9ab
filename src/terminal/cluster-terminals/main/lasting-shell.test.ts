/*
 * Checks what follows when kubectl exits with code 0, be it for a shell that was left or for a
 * lost connection. A fake pseudo terminal tells its process and hands out its exit callback,
 * scripted answers of the cluster decide the case, and a fake kubectl run records which shells get
 * ended. With one good answer the shell counts as ended after one start; with two failures first,
 * a second start follows, and the first shell, process 12, is ended in its container.
 */
import { setTimeout } from "node:timers/promises";
import { runInAction } from "mobx";
import { expect, it, onTestFinished, vi } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { runAllTestUtilityRunnables } from "#core/container/substitutes.ts";
import { delayInjectionToken } from "#core/timers/contracts.ts";
import {
  type ClusterConnectionStatus,
  clusterConnectionStatusInjectionToken,
} from "#kube/clusters/contracts.ts";
import { fetchFromClusterInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { runKubectlInjectionToken } from "#storage/child-processes/contracts.ts";
import type { PseudoTerminal } from "#terminal/pseudo-terminals/main/contracts.ts";
import { substitute } from "#testing/overrides.ts";
import { shellSessionsMainFeature } from "./feature.ts";
import { createLastingShellInjectable } from "./lasting-shell.ts";

type End = Parameters<Parameters<PseudoTerminal["onExit"]>[0]>[0];

it.each([
  { what: "a shell that was left", answers: [true], starts: 1, hasEnded: true, killed: [] },
  {
    what: "a lost connection",
    answers: [false, false, true],
    starts: 2,
    hasEnded: false,
    killed: [12],
  },
])("tells $what by the cluster where kubectl gives 0 for both", async (expected) => {
  // Only Date is faked, so that the real timers behind delays and polling go on.
  vi.useFakeTimers({ toFake: ["Date"] });
  onTestFinished(() => void vi.useRealTimers());
  const di = createContainer("main");
  registerFeature(di, shellSessionsMainFeature);
  runAllTestUtilityRunnables(di);
  // A copy, since each request shifts one off. A request beyond the list would get undefined and
  // fail like false.
  const answers = [...expected.answers];
  const status = di.inject(clusterConnectionStatusInjectionToken, "old");
  const setStatus = (value: ClusterConnectionStatus) => runInAction(() => status.set(value));
  const asked = new Set<ClusterConnectionStatus>();
  substitute(di, delayInjectionToken, () => setTimeout(1));
  substitute(di, fetchFromClusterInjectionToken, async () => {
    asked.add(status.get());

    if (!answers.shift()) {
      // Access is gone for 20 ms while a delay takes 1 ms, so a request that didn't wait for
      // access would put "access-denied" into asked.
      setStatus("access-denied");
      void setTimeout(20).then(() => setStatus("access-granted"));
      throw new Error("No connection");
    }

    return new Response();
  });
  const killed: number[] = [];
  substitute(di, runKubectlInjectionToken, async (args) => {
    expect(args.slice(0, 4)).toEqual(["exec", "web-0", "--", "sh"]);
    // The script that ends a shell contains pid=12 for the first start, which tells whose shell
    // was meant.
    killed.push(Number(/pid=(\d+)/.exec(args.at(-1) ?? "")?.[1]));

    return "";
  });
  setStatus("access-granted");

  const ends: ((end: End) => void)[] = [];
  const start = () =>
    ({
      onData: (read) => {
        // So a shell in a container tells which process it is.
        const pid = 12 + ends.length;
        // Told only after onData has returned, since the reader disposes of its subscription
        // within the callback and doesn't have it before then.
        queueMicrotask(() => read(`\x1b]7377;${pid},345,6a2f-b1\x07$ `));

        return { dispose: () => {} };
      },
      onExit: (tell) => {
        ends.push(tell);

        return { dispose: () => {} };
      },
    }) as Partial<PseudoTerminal> as PseudoTerminal;
  const size = { width: 80, height: 25 };
  const args = ["exec", "-i", "-t", "web-0", "--", "sh"];
  const shell = di.inject(createLastingShellInjectable, "old")(start, size, args);
  let hasEnded = false;
  shell.onExit(() => {
    hasEnded = true;
  });
  // A minute passes between start and exit for the clock alone.
  vi.setSystemTime(Date.now() + 60_000);
  ends[0]?.({ exitCode: 0 });

  await expect.poll(() => answers).toEqual([]);
  await expect
    .poll(() => ({ starts: ends.length, hasEnded }))
    .toEqual({ starts: expected.starts, hasEnded: expected.hasEnded });
  await expect.poll(() => killed).toEqual(expected.killed);
  // A cluster that refuses the login may ask the user for it each time.
  expect([...asked]).toEqual(["access-granted"]);
});

/*
 * Checks that one process at a time owns a user-data folder, and what happens to the starts that
 * come second. Where processes must race, hang or be killed, a small script runs in real child
 * processes; the other tests call the function within this process. All of them share a temporary
 * folder made for each test, and children left over are killed before it is removed.
 */
import { type ChildProcessWithoutNullStreams, spawn } from "node:child_process";
import { once } from "node:events";
import { mkdirSync, mkdtempSync, rmSync, statSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { text } from "node:stream/consumers";
import { setTimeout } from "node:timers/promises";
import { afterEach, beforeEach, expect, it } from "vitest";
import { becomeSingleInstance } from "./single-instance.ts";

/**
 * Drops the release function and then forces a garbage collection, so that a lock or server held
 * only by that function would be lost here. The winner stays alive through its open standard
 * input, as the listening server is unreferenced and doesn't keep it running. Later starts simply
 * end.
 */
const application = `
  import { becomeSingleInstance } from ${JSON.stringify(import.meta.resolve("./single-instance.ts"))};
  const [, userData, ...parts] = process.argv;
  const start = { arguments: parts, workingFolder: process.cwd() };
  const print = (line) => console.log(JSON.stringify(line));
  const isFirst = (await becomeSingleInstance(userData, start, print)) !== undefined;
  await new Promise(setImmediate);
  gc();
  print(isFirst ? "first" : "later");

  if (isFirst) {
    process.stdin.resume();
  }
`;

let folder: string;
let userData: string;
let children: ChildProcessWithoutNullStreams[];

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), "single-instance-"));
  // The middle folder alone has 160 characters, more than the 107 bytes a socket's path may have,
  // so the socket is reachable on Linux only by the short path.
  userData = join(folder, "deep".repeat(40), "user data");
  children = [];
});

afterEach(() => {
  for (const child of children) {
    child.kill("SIGKILL");
  }

  rmSync(folder, { recursive: true });
});

const startApplication = (...parts: readonly string[]) => {
  const child = spawn(
    process.execPath,
    ["--expose-gc", "--input-type=module", "--eval", application, "--", userData, ...parts],
    { cwd: folder },
  );
  children.push(child);

  return child;
};

const outcomeOf = async (child: ChildProcessWithoutNullStreams) => {
  // A start that wins prints to the standard output, one that is rejected ends with its error on
  // the other stream. Whichever speaks first is the outcome.
  const [output] = await Promise.race([once(child.stdout, "data"), once(child.stderr, "data")]);

  return String(output);
};

it("lets exactly one of many win, which hears all others", async () => {
  const startMany = async () => {
    const started = Array.from({ length: 12 }, (_, index) => startApplication(`--nr=${index}`));
    const outputs = started.map((child) => text(child.stdout));
    const countEnded = () => started.filter(({ exitCode }) => exitCode === 0).length;
    // The eleven others must end with code 0, which also rules out that one of them gave up with
    // an error.
    await expect.poll(countEnded).toBe(11);

    const winner = started.findIndex(({ exitCode }) => exitCode === null);
    expect(statSync(join(userData, "instance.socket")).mode & 0o777).toBe(0o600);
    expect(statSync(userData).mode & 0o777).toBe(0o700);
    // Ends the winner's output, which is collected as a whole and so resolves only now. No
    // clean-up runs, so the socket file stays behind for the next round.
    started[winner]?.kill("SIGKILL");

    const heard = started.map((_, index) =>
      index === winner
        ? '"first"'
        : JSON.stringify({ arguments: [`--nr=${index}`], workingFolder: folder }),
    );
    // Sorted on both sides, because the later starts arrive in any order, even before the winner
    // prints its own line.
    expect((await outputs[winner])?.trim().split("\n").sort()).toEqual(heard.sort());
  };

  await startMany();
  // Now the socket of a killed winner is in the way.
  await startMany();
});

it("tells a start that the first one hangs, and takes over once that is dead", async () => {
  const first = startApplication();
  expect(await outcomeOf(first)).toMatch("first");
  // A stopped process keeps its lock but answers nothing, so the next start asks until its 15
  // seconds of patience are over.
  first.kill("SIGSTOP");

  expect(await outcomeOf(startApplication())).toMatch("does not answer");

  const next = startApplication();
  void setTimeout(1_000).then(() => first.kill("SIGKILL"));
  expect(await outcomeOf(next)).toMatch("first");
});

it("names the file that it can't use", async () => {
  const path = join(userData, "instance.lock");
  // A folder in the place of the lock file can't be opened as one.
  mkdirSync(path, { recursive: true });

  await expect(
    becomeSingleInstance(userData, { arguments: [], workingFolder: "/" }, () => {}),
  ).rejects.toThrow(path);
});

it("makes room for the next one when released", async () => {
  const start = { arguments: [], workingFolder: "/" };
  const becomeFirst = () => becomeSingleInstance(userData, start, () => {});

  const release = await becomeFirst();
  expect(await becomeFirst()).toBeUndefined();
  release?.();
  const releaseNext = await becomeFirst();
  expect(releaseNext).toBeDefined();
  releaseNext?.();
});

it("lets a start take over that comes while the first one ends", async () => {
  const start = { arguments: [], workingFolder: "/" };
  const heard: unknown[] = [];
  const release = await becomeSingleInstance(
    userData,
    start,
    (later) => heard.push(later),
    () => true,
  );
  // Not awaited, since it can't settle yet: it is told "ending" and asks again every 20
  // milliseconds until the release below.
  const next = becomeSingleInstance(userData, start, () => {});
  await setTimeout(100);

  release?.();

  expect(await next).toBeDefined();
  expect(heard).toEqual([]);
  (await next)?.();
});

/*
 * Checks what is left on disk when a process dies or the disk refuses to write. Some tests run
 * fixture programs in processes of their own, kill them or let them exit, and then read the files
 * or start main anew on the same folder. Others mount a small file system, make it full or
 * read-only, and move fake time on to the next try. The folder is what the two halves of a test
 * share, so it is made once per run and handed to both.
 */
import { execFileSync, spawn } from "node:child_process";
import { once } from "node:events";
import { readdir, readFile, rm, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { text } from "node:stream/consumers";
import { setTimeout } from "node:timers/promises";
import { observable, runInAction } from "mobx";
import { expect, it, onTestFinished } from "vitest";
import type { Container } from "#core/container/di.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { provide } from "#core/container/injectable.ts";
import { showInfoNotificationInjectionToken } from "#core/notifications/contracts.ts";
// biome-ignore lint/plugin: the processes meet here
import { migrationRecoveryNotificationFeature } from "#storage/persisted-state/migrations/page/feature.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { advanceFakeTime, useFakeTime } from "#testing/time.ts";
import { getPersistedInjectionToken, untilPersistedInjectionToken } from "../contracts.ts";
import { getMigratingFeature } from "./migrations.fixture.ts";
import { startInTest } from "./start-in-test.fixture.ts";

/**
 * Errors of the program go straight to the output of the test run, while what it tells on stdout
 * is kept for the test.
 */
const runProgram = (program: string, ...args: readonly string[]) =>
  spawn(process.execPath, [join(import.meta.dirname, program), ...args], {
    stdio: ["ignore", "pipe", "inherit"],
  });

/**
 * The default is an empty text, so any other text that a test finds here was persisted.
 */
const getBox = (di: Container, key = "some-key") =>
  di
    .inject(getPersistedInjectionToken)(key, observable.box("", { deep: false }))
    .promise();

/** Runs a program until it has told something and some more time has passed. Gives the lines that it told. */
const runUntilKilled = async (program: string, ...args: readonly string[]) => {
  const running = runProgram(program, ...args);
  // Collecting begins before the kill, and the promise resolves when the killed process has closed
  // its end of the pipe.
  const told = text(running.stdout);
  await once(running.stdout, "readable");
  // Often at once, when the least is written.
  await setTimeout(200 * Math.random() ** 4);
  // SIGKILL can't be caught, so the program has no chance to finish a write. The fourth power
  // keeps most waits short: a random 0.5 gives 12.5 ms, 0.9 about 131 ms.
  running.kill("SIGKILL");

  return (await told).trim().split("\n");
};

it("has whole values after main was killed, with all that it had said was safe", async () => {
  const userData = await createTemporaryFolder();
  const folder = join(userData, "persisted-state");
  // On a busy machine main takes long to start, and the test's time would run out.
  const end = Date.now() + 30_000;
  // The highest number known to be on disk. The next program starts one above it, so numbers only
  // grow from round to round and an old value can be told from a new one.
  let last = 0;

  // The time is looked at between rounds only, so a round that has begun is always finished.
  for (let kills = 0; kills < 8 && Date.now() < end; kills += 1) {
    const lines = await runUntilKilled(
      "persist-until-killed.fixture.ts",
      userData,
      String(last + 1),
    );
    last = Number(lines.at(-1));

    // Other files in the folder are passed over, since a kill may leave something half written
    // beside the whole values. Parsing fails the test if one of the values themselves is cut
    // short.
    const files = (await readdir(folder)).filter((name) => name.endsWith(".json"));
    const values = await Promise.all(
      files.map(
        async (name) => JSON.parse(await readFile(join(folder, name), "utf8")).value.number,
      ),
    );
    expect(values).toHaveLength(5);
    // With 12 told last, all five files must hold more than 7. A lower number would mean that a
    // value said to be safe was lost.
    expect(Math.min(...values)).toBeGreaterThan(last - 5);
    // A value may have reached the disk without having been told any more, so the files and not
    // the last line say where to go on.
    last = Math.max(...values);
  }
});

it("never repeats a migration that was killed, and tells the user once", async () => {
  const killAndStartTwice = async () => {
    const userData = await createTemporaryFolder();
    // Holds the numbers that the killed program told. The later starts push theirs onto the same
    // list, so that it shows all runs in their order.
    const ran = await runUntilKilled("migrate-until-killed.fixture.ts", userData);
    const notifications: unknown[] = [];
    const notificationsFeature = getFeature({
      id: "notifications",
      register: (di) =>
        di.register(
          provide(showInfoNotificationInjectionToken, () => (message) => {
            notifications.push(message);

            return () => {};
          }),
        ),
    });

    // The first start recovers from the kill. The second shows that recovery was itself persisted:
    // nothing runs again and no second notification comes.
    for (const _start of ["first", "second"]) {
      const { openWindow, close } = await startInTest({
        userData,
        windowFeatures: [
          getMigratingFeature([1, 2, 3], (orderNumber) => ran.push(String(orderNumber))),
          migrationRecoveryNotificationFeature,
          notificationsFeature,
        ],
      });
      await openWindow();
      await close();
    }

    // The expectation is cut to the length of what ran, so migrations may be left out at the end,
    // but none may be repeated or skipped in between: "1", "2" passes, while "1", "1" and "1", "3"
    // fail.
    expect(ran).toEqual(["1", "2", "3"].slice(0, ran.length));
    // With fewer than three run, the user must have been told. With all three, the kill may have
    // come before or after the end was noted, so none or one is right.
    expect(notifications.length).toBeGreaterThanOrEqual(ran.length < 3 ? 1 : 0);
    expect(notifications.length).toBeLessThanOrEqual(1);

    return notifications;
  };

  // The moment of the kill is random, so eight runs go side by side, and at least one of them must
  // have led to the notification.
  const notifications = await Promise.all(Array.from({ length: 8 }, killAndStartTwice));
  expect(notifications.flat()).toContain(
    "Some data could not be fully migrated from your previous version (some-migrations). If you notice missing settings, they may need to be reconfigured.",
  );
});

it("keeps what was changed just before the process ended", async () => {
  const userData = await createTemporaryFolder();
  await once(runProgram("persist-and-exit.fixture.ts", userData), "exit");

  const { main } = await startInTest({ userData });
  // The text can only come from the files, as the process that set it is gone and the default is
  // empty.
  expect((await getBox(main)).get()).toBe("last");
  expect((await getBox(main, "other-key")).get()).toBe("");
});

// Mounting takes root, so the test is skipped for other users, and where there is no `getuid`.
it.skipIf(process.getuid?.() !== 0)("writes once a full disk has room again", async () => {
  useFakeTime();
  const userData = await createTemporaryFolder();
  execFileSync("mount", ["-t", "tmpfs", "-o", "size=64k", "tmpfs", userData]);
  onTestFinished(() => void execFileSync("umount", [userData]));
  const filler = join(userData, "filler");
  const { main, logged, settle, close } = await startInTest({ userData });
  const box = await getBox(main);

  // More than the 64k that the mount has, so this write is meant to fail, and its error is
  // dropped. What it did write leaves no room for the value.
  await writeFile(filler, "x".repeat(100_000)).catch(() => {});

  // Every change leads to a try that fails and logs once. Three rounds of 3 seconds take 9 seconds
  // of fake time.
  for (const [index, text] of ["some", "some more", "some text"].entries()) {
    runInAction(() => box.set(text));
    await expect.poll(() => logged).toHaveLength(index + 1);
    await advanceFakeTime(3_000);
  }
  expect(logged[0]).toContain("Could not write");

  // However often it has failed, it is tried again once every ten seconds.
  await advanceFakeTime(1_000);
  // The added second makes 10 since the first failure, and the fourth line shows the next try,
  // though nothing was changed.
  await expect.poll(() => logged).toHaveLength(4);
  // Only 8 seconds after that try, the next is not yet due. Waiting for what is persisted must
  // still resolve, and must not cause a try of its own.
  await advanceFakeTime(8_000);
  await main.inject(untilPersistedInjectionToken)();
  expect(logged).toHaveLength(4);

  await rm(filler);
  // Makes 18 seconds since the fourth failure, so the try that is due after 10 falls within this
  // step and finds room.
  await advanceFakeTime(10_000);
  await settle();
  await close();
  const next = await startInTest({ userData });
  // The last of the three texts, so what was tried again is the newest value and not the one that
  // failed first.
  expect((await getBox(next.main)).get()).toBe("some text");
});

it.skipIf(process.getuid?.() !== 0)("writes what was changed while the disk refused", async () => {
  useFakeTime();
  const userData = await createTemporaryFolder();
  execFileSync("mount", ["-t", "tmpfs", "tmpfs", userData]);
  onTestFinished(() => void execFileSync("umount", [userData]));
  const { main, logged } = await startInTest({ userData });
  const box = await getBox(main);

  // Comes after the box was read, so that only writing meets the read-only disk.
  execFileSync("mount", ["-o", "remount,ro", userData]);
  runInAction(() => box.set("changed"));
  // The failure must be seen before the disk is made writable again. Otherwise the first write
  // might succeed and nothing would be tried again.
  await expect.poll(() => logged).toHaveLength(1);
  execFileSync("mount", ["-o", "remount,rw", userData]);
  await advanceFakeTime(10_000);
  await main.inject(untilPersistedInjectionToken)();

  const next = await startInTest({ userData });
  expect((await getBox(next.main)).get()).toBe("changed");
});

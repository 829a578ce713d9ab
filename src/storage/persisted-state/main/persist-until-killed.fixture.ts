import { writeSync } from "node:fs";
import { observable, runInAction } from "mobx";
import { getPersistedInjectionToken, untilPersistedInjectionToken } from "../contracts.ts";
import { startProcesses } from "./processes.fixture.ts";

// Persists growing numbers under keys in turn, and tells up to which they are safe, until somebody kills it.

const [userData = "", first] = process.argv.slice(2);
const { main } = await startProcesses({ userData, hasOwnProcess: true });

const states = await Promise.all(
  ["0", "1", "2", "3", "4"].map((key) =>
    main
      .inject(getPersistedInjectionToken)(
        ["numbers", key],
        observable.box({ number: 0, filling: "" }, { deep: false }),
      )
      .promise(),
  ),
);

for (let number = Number(first); ; number += 1) {
  runInAction(() => states[number % 5]?.set({ number, filling: "x".repeat(30_000) }));

  if (number % 5 === 0 && number > Number(first) + 3) {
    await main.inject(untilPersistedInjectionToken)();
    writeSync(1, `${number}\n`);
  }
}

import { setImmediate } from "node:timers/promises";
import { observable, runInAction } from "mobx";
import { getPersistedInjectionToken } from "../contracts.ts";
import { startProcesses } from "./processes.fixture.ts";

// Ends right after it has changed a value, without closing anything.

const { main } = await startProcesses({ userData: process.argv[2] ?? "", hasOwnProcess: true });
const box = await main
  .inject(getPersistedInjectionToken)("some-key", observable.box("", { deep: false }))
  .promise();

runInAction(() => box.set("first"));
await setImmediate();
runInAction(() => box.set("last"));
await Promise.resolve();
await Promise.resolve();
process.exit();

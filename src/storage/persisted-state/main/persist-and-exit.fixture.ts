import { setImmediate } from "node:timers/promises";
import { observable, runInAction } from "mobx";
import { getPersistedInjectionToken, untilPersistedInjectionToken } from "../contracts.ts";
import { startProcesses } from "./processes.fixture.ts";

// Ends right after it has changed a value and removed another, without closing anything.

const { main } = await startProcesses({ userData: process.argv[2] ?? "", hasOwnProcess: true });
const getPersisted = main.inject(getPersistedInjectionToken);
const box = await getPersisted("some-key", observable.box("", { deep: false })).promise();
const persistedToRemove = getPersisted("other-key", observable.box("", { deep: false }));
const boxToRemove = await persistedToRemove.promise();
runInAction(() => boxToRemove.set("removed"));
await main.inject(untilPersistedInjectionToken)();

runInAction(() => box.set("first"));
await setImmediate();
runInAction(() => box.set("last"));
// Its file is being written when it is to go.
runInAction(() => boxToRemove.set("changed"));
persistedToRemove.remove();
await Promise.resolve();
await Promise.resolve();
process.exit();

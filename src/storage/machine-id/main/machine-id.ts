/*
 * Settles the machine id in main and answers windows that ask for it. A kept id wins, then one
 * from a migration, and only then is one computed. Whatever was found anew is set in the persisted
 * state, from which the next run takes it.
 */
import { observable, runInAction } from "mobx";
import { make, provide } from "#core/container/injectable.ts";
import { getInjectionToken } from "#core/container/injection-token.ts";
import { logInfoInjectionToken } from "#core/logging/contracts.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import { machineIdChannel, machineIdInjectionToken } from "../contracts.ts";
import { computeMachineIdInjectable } from "./compute-machine-id.ts";

/** Gives the id that this installation had before it was kept where it is now, if there was one. */
export const migrateMachineIdInjectionToken = getInjectionToken<() => Promise<string | undefined>>({
  id: "migrate-machine-id",
});

export const machineIdPersistedStateInjectable = make("machine-id-persisted-state", (di) =>
  di.inject(getPersistedInjectionToken)(
    ["machine-id", "machine-id"],
    observable.box<string | undefined>(undefined, { deep: false }),
  ),
);

/** The id that an earlier run has kept. */
export const keptMachineIdInjectable = make("kept-machine-id", async (di) =>
  (await di.inject(machineIdPersistedStateInjectable).promise()).get(),
);

export const machineIdInjectable = provide(machineIdInjectionToken, async (di) => {
  // What the state held before this run sets it. The removal of the previous store's file asks the
  // same injectable, and must not take an id set below for a kept one.
  const keptId = await di.inject(keptMachineIdInjectable);

  if (keptId) {
    return keptId;
  }

  const logInfo = di.inject(logInfoInjectionToken);
  // Only the first registered migration is used, and there may be none.
  const [migrate] = di.injectMany(migrateMachineIdInjectionToken);

  if (migrate) {
    logInfo("Migrating machine id storage");
  }

  let id = await migrate?.();

  // An empty text counts as no id, here as well as for the kept one.
  if (!id) {
    logInfo("Computing machine id");
    id = await di.inject(computeMachineIdInjectable)();
  }

  const state = await di.inject(machineIdPersistedStateInjectable).promise();
  runInAction(() => state.set(id));

  return id;
});

export const machineIdRequestChannelListenerInjectable = getRequestChannelListenerInjectable({
  channel: machineIdChannel,
  getHandler: (di) => () => di.inject(machineIdInjectionToken),
});

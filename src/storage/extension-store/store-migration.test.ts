/*
 * Runs one migration twice against a temporary user data folder, first without the store's file
 * and then with it, and checks which callback each run reaches.
 */
import { mkdir, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { expect, it } from "vitest";
import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import { fsMainFeature } from "#storage/file-system/main/feature.ts";
import { connectProcesses } from "#testing/main/connected-processes.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { substitute } from "#testing/overrides.ts";
import { getStoreMigrationInjectionToken } from "./contracts.ts";
import { migrateExtensionStoreFeature } from "./feature.ts";

it("moves a setting out of the store of an extension, if there is one", async () => {
  const userData = await createTemporaryFolder();
  const { main } = await connectProcesses({
    main: [fsMainFeature, migrateExtensionStoreFeature],
    window: [],
    prepare: (di) => substitute(di, directoryForUserDataInjectionToken, Promise.resolve(userData)),
  });
  const moved: unknown[] = [];
  const { orderNumber, migrate } = main.inject(getStoreMigrationInjectionToken)({
    orderNumber: 3,
    extensionName: "survey-extension",
    configName: "preferences-store",
    onSuccess: (content) => void moved.push(content),
    onError: (message) => void moved.push(message),
  });

  // There is no file yet, so this run has to end in `onError` and must not reject.
  await migrate(new AbortController().signal);
  // The path must match what the migration joins: user data, "extension-store", the extension's
  // name, then `configName` with ".json".
  const folder = join(userData, "extension-store", "survey-extension");
  await mkdir(folder, { recursive: true });
  await writeFile(join(folder, "preferences-store.json"), '{"enabled":false}');
  await migrate(new AbortController().signal);

  expect(orderNumber).toBe(3);
  // Both callbacks push to the same array, so this also proves that each run calls just one of
  // them, in this order.
  expect(moved).toEqual(["Error reading file", { enabled: false }]);
});

/*
 * Checks the migration that reads one JSON file from an extension's store in the user data and
 * passes its content on. The same migration runs twice, before and after the file exists, and one
 * array collects the outcomes of both in order.
 */
import { mkdir, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { expect, it } from "vitest";
import { fsMainFeature } from "#storage/file-system/main/feature.ts";
import { getStoreMigrationInjectionToken } from "#storage/local-storage/extension-store/contracts.ts";
import { migrateExtensionStoreFeature } from "#storage/local-storage/extension-store/feature.ts";
import { connectProcesses } from "#testing/main/connected-processes.ts";
import { createUserData } from "./user-data.fixture.ts";

it("moves a setting out of the store of an extension, if there is one", async () => {
  const { userData, userDataFeature } = await createUserData();
  const { main } = await connectProcesses({
    main: [fsMainFeature, userDataFeature, migrateExtensionStoreFeature],
    window: [],
  });
  const moved: unknown[] = [];
  const { orderNumber, migrate } = main.inject(getStoreMigrationInjectionToken)({
    orderNumber: 3,
    extensionName: "survey-extension",
    configName: "preferences-store",
    onSuccess: (content) => void moved.push(content),
    onError: (message) => void moved.push(message),
  });

  // There is no file yet: the migration resolves all the same, and reports through `onError`.
  await migrate(new AbortController().signal);
  const folder = join(userData, "extension-store", "survey-extension");
  await mkdir(folder, { recursive: true });
  await writeFile(join(folder, "preferences-store.json"), '{"enabled":false}');
  // Now `onSuccess` gets the parsed content, not the text.
  await migrate(new AbortController().signal);

  expect(orderNumber).toBe(3);
  expect(moved).toEqual(["Error reading file", { enabled: false }]);
});

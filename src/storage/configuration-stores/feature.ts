/*
 * Joins the parts of configuration stores that both kinds of process need: creating a store, its
 * migrations, reading content and substitutes. Main's own feature names this one as a dependency
 * and adds opening, writing and syncing to it.
 */
import { appPathsFeature } from "#core/application-paths/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { withAutoDisposeFeature } from "#core/graceful-close/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { fsFeature } from "#storage/file-system/feature.ts";
import * as createPersistentStorage from "./create-persistent-storage.ts";
import * as migrations from "./migrations.ts";
import * as readContent from "./read-content.ts";
import * as substitutes from "./substitutes.ts";

/** Keeps models in files. Each process adds its own part: main writes, windows follow. */
export const persistentStorageFeature = getFeature({
  id: "persistent-storage-feature",
  // Whole modules are handed over here, so an injectable in another module stays unregistered
  // until that module joins the list.
  register: (di) =>
    registerInjectablesFromModules(di, [
      createPersistentStorage,
      migrations,
      readContent,
      substitutes,
    ]),
  dependencies: [
    fsFeature,
    appPathsFeature,
    utilityFeature,
    loggerFeature,
    messagingFeature,
    withAutoDisposeFeature,
  ],
});

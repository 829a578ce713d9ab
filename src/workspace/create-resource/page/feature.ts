/*
 * Gathers the modules for creating resources into two features. The built-in templates form one of
 * their own, without dependencies, and the tab feature pulls it in along with the dock, the
 * editor, notifications and what else it needs. Registering the tab feature is therefore enough to
 * get both.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { resourceStackFeature } from "#kube/manifests/feature.ts";
import { fsWindowFeature } from "#storage/file-system/page/feature.ts";
import { selectFeature } from "#ui/components/select/feature.ts";
import { toolbarFeature } from "#ui/components/toolbar/feature.ts";
import { clusterScopedDockViewFeature } from "#workspace/dock/page/feature.ts";
import { editorFeature } from "#workspace/editor-panels/page/feature.ts";
import { notificationsFeature } from "#workspace/notifications/page/feature.ts";
import * as builtInTemplates from "./built-in-templates.ts";
import * as createResourceTab from "./create-resource-tab.tsx";
import * as tabData from "./tab-data.ts";
import * as userTemplates from "./user-templates.ts";

/**
 * Standing alone, this can be used by a feature that wants the templates without the tab.
 */
export const resourceTemplatesFeature = getFeature({
  id: "resource-templates-feature",
  register: (di) => registerInjectablesFromModules(di, [builtInTemplates]),
});

/** Lets users write new objects of a cluster. */
export const createResourceTabFeature = getFeature({
  id: "create-resource-tab",
  // The built-in templates are not in this list because they arrive through
  // resourceTemplatesFeature below. Without that dependency neither the picker nor the opening of
  // a tab would find them.
  register: (di) => registerInjectablesFromModules(di, [createResourceTab, tabData, userTemplates]),
  dependencies: [
    clusterScopedDockViewFeature,
    editorFeature,
    fsWindowFeature,
    loggerFeature,
    notificationsFeature,
    resourceStackFeature,
    resourceTemplatesFeature,
    selectFeature,
    timersFeature,
    toolbarFeature,
  ],
});

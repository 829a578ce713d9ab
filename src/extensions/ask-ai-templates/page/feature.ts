/*
 * Registers everything that lets extensions put questions to an AI tool under the user's control,
 * and names the features this depends on. A use passes through the use-template module, which
 * checks the owner, asks for approval and counts the use in the record store. The settings rows
 * and the limits dialog write to the same records, while the runs module holds the background
 * answers that the process list shows and the permission actions stop.
 */
import { aiToolsFeature } from "#assistant/ai-tools/page/feature.ts";
import { aiEngineFeature } from "#assistant/engine/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { extensionPermissionsFeature } from "#extensions/permissions/page/feature.ts";
import { dynamicFeaturesFeature } from "#extensions/runtime/page/feature.ts";
import { fsWindowFeature } from "#storage/file-system/page/feature.ts";
import { hostShellSpawnRendererFeature } from "#terminal/programs/page/feature.ts";
import { modalStackFeature } from "#ui/components/modal-stack/feature.ts";
import { preferencesFeature } from "#workspace/preferences/page/feature.ts";
import * as answer from "./answer.ts";
import * as approvalDialog from "./approval-dialog.tsx";
import * as approvals from "./approvals.ts";
import * as availability from "./availability.ts";
import * as limitsDialog from "./limits-dialog.tsx";
import * as permissionActions from "./permission-actions.ts";
import * as permissions from "./permissions.tsx";
import * as processes from "./processes.tsx";
import * as recordStore from "./record-store.ts";
import * as runs from "./runs.ts";
import * as terminalCommand from "./terminal-command.ts";
import * as useTemplate from "./use-template.ts";

/** Lets extensions ask the user's AI tool what the user lets them ask. */
export const askAiForAnswerFeature = getFeature({
  id: "ask-ai-for-answer",
  // Each module goes in as a whole namespace, so a new injectable in a listed module needs no
  // change here, while a new module has to be added to the list.
  register: (di) =>
    registerInjectablesFromModules(di, [
      answer,
      approvalDialog,
      approvals,
      availability,
      limitsDialog,
      permissionActions,
      permissions,
      processes,
      recordStore,
      runs,
      terminalCommand,
      useTemplate,
    ]),
  dependencies: [
    aiEngineFeature,
    aiToolsFeature,
    dynamicFeaturesFeature,
    extensionPermissionsFeature,
    fsWindowFeature,
    hostShellSpawnRendererFeature,
    modalStackFeature,
    preferencesFeature,
    utilityFeature,
  ],
});

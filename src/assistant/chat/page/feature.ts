/*
 * Bundles the injectables of the chat page into one feature and names the features it depends on.
 * Modules are imported as namespaces, so just what they export can reach the registration.
 */
import { aiEngineFeature } from "#assistant/engine/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { runManyFeature } from "#core/run-many/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { markdownFeature } from "#ui/components/markdown/feature.ts";
import { confirmDialogFeature } from "#ui/components/modals/feature.ts";
import { toolbarFeature } from "#ui/components/toolbar/feature.ts";
import { preferencesFeature } from "#workspace/preferences/page/feature.ts";
import * as chat from "./chat.tsx";
import * as composer from "./composer.tsx";
import * as conversation from "./conversation.ts";
import * as explicitContexts from "./explicit-contexts.tsx";
import * as message from "./message.tsx";
import * as modelInstructions from "./model-instructions.ts";
import * as sendMessage from "./send-message.ts";
import * as skillCall from "./skill-call.tsx";
import * as toolbarItems from "./toolbar-items.tsx";

/** Conversations with assistants, whatever they are about. */
export const aiChatFeature = getFeature({
  id: "ai-chat",
  // An injectable that is not exported, or whose module is missing from this list, is not
  // registered here. For example, `sendMessage` brings four: the pending confirmations, the
  // running sends, the sender itself and the handler for the closing window. A new module in this
  // folder with injectables needs both an import and an entry.
  register: (di) =>
    registerInjectablesFromModules(di, [
      chat,
      composer,
      conversation,
      explicitContexts,
      message,
      modelInstructions,
      sendMessage,
      skillCall,
      toolbarItems,
    ]),
  dependencies: [
    aiEngineFeature,
    confirmDialogFeature,
    loggerFeature,
    markdownFeature,
    persistedStateFeature,
    preferencesFeature,
    runManyFeature,
    toolbarFeature,
    utilityFeature,
  ],
});

/*
 * Builds the terminal command that starts the user's selected AI tool with a filled-in template.
 * The checks, the approval and the counting are left to the shared template use. Its two results
 * without a command become errors here, so the caller gets either a command or a rejection.
 */
import { buildAskAiTemplateCommandInjectionToken } from "#core/ask-ai-templates/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import { selectedAiToolCommandInjectionToken } from "#workspace/ai-tools/contracts.ts";
import { AskAiTemplateUseError } from "../use-error.ts";
import { useTemplateInjectable } from "./use-template.ts";

export const buildAskAiTemplateCommandInjectable = provide(
  buildAskAiTemplateCommandInjectionToken,
  (di) =>
    async ({ template, scopeIds, values, dir }) => {
      const use = await di.inject(useTemplateInjectable)({
        request: { template, scopeIds, values },
        use: "terminal",
        // No builder for the selected tool gives undefined, which comes back as cannotRun.
        buildCommand: async (prompt) =>
          (await di.inject(selectedAiToolCommandInjectionToken)).get()?.({ dir, prompt }),
      });

      if ("noAiTool" in use) {
        throw new AskAiTemplateUseError("no-ai-tool", "The user has no AI tool selected.");
      }

      if ("cannotRun" in use) {
        throw new AskAiTemplateUseError(
          "tool-cannot-answer",
          "The user's AI tool cannot start with a prompt.",
        );
      }

      return use.command;
    },
);

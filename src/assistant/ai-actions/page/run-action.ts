import { openOrvexLlmTerminalInjectionToken } from "#core/ai-chat/contracts.ts";
import { make } from "#core/container/injectable.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { type AiAction, getContext } from "../analysis.ts";

/** Asks the user's AI tool about objects of a cluster. */
export const runAiActionInjectable = make(
  "run-ai-action",
  (di) => (clusterId: string, action: AiAction, objects: readonly KubeObject[]) =>
    di.inject(
      openOrvexLlmTerminalInjectionToken,
      clusterId,
    )({
      source: "ai-action",
      prompt: action.getMessage(objects.length),
      extraSystemPrompt: getContext(action, objects),
    }),
);

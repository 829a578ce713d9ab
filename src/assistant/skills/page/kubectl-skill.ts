/*
 * Offers a model kubectl reads on a cluster, with one skill registered for both ask mode and agent
 * mode. The parameter schema tells the model which arguments fit. On a call, invoke checks the
 * command for a refusal, lets getModifiedCommand adjust it, and hands the result to
 * readWithKubectl together with a runner bound to the cluster and the abort signal. The kind links
 * the skill to the component that shows its calls in chats.
 */
import {
  getKubectlRefusal,
  mutatingKubectlVerbs,
  readOnlyKubectlVerbs,
  readWithKubectl,
} from "#assistant/read-only-kubectl/contracts.ts";
import {
  clusterAiSkillInjectionTokenForAgentMode,
  clusterAiSkillInjectionTokenForAskMode,
} from "#core/ai-chat/contracts.ts";
import { type AiSkill, getAiSkillKind } from "#core/ai-engine/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { runKubectlInjectionToken } from "#storage/child-processes/contracts.ts";
import { getModifiedCommand } from "../modified-command.ts";
import { getMessageContentOfSkill } from "./labelled-call.tsx";

type Parameters = { readonly clusterId: string; readonly command: readonly string[] };

export const kubectlSkillKind = getAiSkillKind()("kubectl");

/**
 * Matches an argument only if none of these characters occur anywhere in it:
 * "{.items[*].metadata.name}" matches, "pods|sort" doesn't.
 */
const noShellOperators = "^[^|&;<>`$\\\\]*$";

const commandDescription = `The command line arguments that will be passed to kubectl. Eg. ["get", "pods"]. Only readonly commands, no mutations allowed. The get command might return too much data, so use optimized filters that gather only relevant information. The output type json is strictly forbidden, since it returns too much data. Always give the namespace when you read a single resource, eg. ["get", "pod", "some-pod-name", "--namespace", "some-namespace"], to make the command less likely to fail.`;

/**
 * The verb patterns are anchored at both ends, so a second argument fails only when it equals a
 * mutating verb, not when a resource name merely contains one. With minItems at 1 the second
 * argument may be absent, and "items" governs the arguments from the third on.
 */
export const kubectlSkillInjectable = make("kubectl-skill", (di): AiSkill<Parameters> => {
  const getRunKubectl = di.injectFactory(runKubectlInjectionToken);

  return {
    kind: kubectlSkillKind,
    description:
      "Run readonly kubectl commands for a cluster. You are not allowed to do any mutations.",
    parameters: {
      type: "object",
      required: ["clusterId", "command"],
      additionalProperties: false,
      properties: {
        clusterId: {
          type: "string",
          description: "The cluster ID to run the command on. Required.",
        },
        command: {
          type: "array",
          description: commandDescription,
          minItems: 1,
          prefixItems: [
            { type: "string", pattern: `^(${readOnlyKubectlVerbs.join("|")})$` },
            {
              type: "string",
              pattern: noShellOperators,
              not: { pattern: `^(${mutatingKubectlVerbs.join("|")})$` },
            },
          ],
          items: { type: "string", pattern: noShellOperators },
        },
      },
    },
    invoke: async ({ clusterId, command }, { signal }) => {
      // This looks at the arguments as the model gave them, before they are modified and before
      // anything runs.
      const refusal = getKubectlRefusal(command);

      if (refusal) {
        throw new Error(refusal);
      }

      // getModifiedCommand turns ["get", "pods"] into get pods --output wide --all-namespaces, and
      // throws for output that is too broad, such as -ojson.
      return readWithKubectl(getModifiedCommand(command), (args) =>
        getRunKubectl(clusterId)(args, { signal }),
      );
    },
  };
});

export const kubectlSkillForAskModeInjectable = getInjectable({
  id: "kube-ctl-skill-for-ask-mode",
  injectionToken: clusterAiSkillInjectionTokenForAskMode,
  instantiate: (di): AiSkill => di.inject(kubectlSkillInjectable),
});

export const kubectlSkillForAgentModeInjectable = getInjectable({
  id: "kube-ctl-skill-for-agent-mode",
  injectionToken: clusterAiSkillInjectionTokenForAgentMode,
  instantiate: (di): AiSkill => di.inject(kubectlSkillInjectable),
});

export const KubectlSkillMessageContent = getMessageContentOfSkill(
  kubectlSkillKind,
  "Run kubectl:",
  ({ command }: Parameters) => `kubectl ${command.join(" ")}`,
);

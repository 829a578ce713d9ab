/*
 * Lets a model in agent mode run a shell command on the user's machine, once it is confirmed, and
 * gives back text for success, failure and timeout alike. A call gathers the kubectl folder and
 * the variables for the cluster, starts the command in the user's shell, races it against a timer,
 * and shortens what comes out. The directive, the disclaimer and the chat component are registered
 * under the same kind as the skill, which is how they belong to it. The description and the
 * directive both take the shell from shellEnvironmentInjectable, so the model is told of one and
 * the same shell.
 */
import { computed } from "mobx";
import { skillMessageContentComponentInjectionToken } from "#assistant/chat/contracts.ts";
import {
  aiSkillDisclaimerInjectionToken,
  clusterAiSkillInjectionTokenForAgentMode,
  getTerminalSkillEnvInjectionToken,
} from "#core/ai-chat/contracts.ts";
import {
  type AiSkill,
  aiProviderInstanceLifecycle,
  aiSkillDirectiveInjectionToken,
  getAiSkillKind,
} from "#core/ai-engine/contracts.ts";
import {
  getDirnameOfPathInjectionToken,
  homeDirectoryInjectionToken,
  joinPathsInjectionToken,
} from "#core/basics/contracts.ts";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { getInjectable, make } from "#core/container/injectable.ts";
import {
  environmentVariablesInjectionToken,
  platformInjectionToken,
} from "#core/platform/contracts.ts";
import { delayInjectionToken } from "#core/timers/contracts.ts";
import { asNonReactive } from "#core/utilities/reactive/reactive.ts";
import type { Result } from "#core/utilities/results/result.ts";
import { unionPATHs } from "#core/utilities/shells/environment.ts";
import { detectShellType } from "#core/utilities/shells/shells.ts";
import { getClusterKubectlBinaryPathInjectionToken } from "#kube/kubectl/contracts.ts";
import { userShellInjectionToken } from "#settings/login-shell/contracts.ts";
import { type CliFailure, cliExecuteInjectionToken } from "#storage/child-processes/contracts.ts";
import { getShellDisplayName, getShellSpecificGuidance } from "../shell-guidance.ts";
import { terminalDirective } from "../terminal-directive.ts";
import { LabelledCall } from "./labelled-call.tsx";

/**
 * Both invoke and the chat component replace absent environmentVariables with an empty object, so
 * neither has to handle undefined.
 */
type Parameters = {
  readonly command: string;
  readonly clusterId: string;
  readonly environmentVariables?: Readonly<Record<string, string>>;
};

const terminalSkillKind = getAiSkillKind()("terminal");

/**
 * How long invoke waits for a command, in milliseconds. It is an injectable of its own, as is the
 * output limit, so either can be replaced in the container without touching the skill.
 */
export const terminalSkillDefaultTimeoutMsInjectable = make(
  "terminal-skill-default-timeout-ms",
  () => 30_000,
);

/** The most characters of an output that are given. */
export const terminalSkillMaxOutputLengthInjectable = make(
  "terminal-skill-max-output-length",
  () => 100_000,
);

/** The shell that reads the commands: the one that the user works with. */
export const shellEnvironmentInjectable = make("shell-environment-of-ai", (di) => {
  const userShell = di.inject(userShellInjectionToken);
  const platform = di.inject(platformInjectionToken);

  // Being computed, the shell follows a change of the user's setting, while the platform is fixed.
  // Readers outside a reaction take the present value with asNonReactive.
  return computed(() => {
    const shell = detectShellType(userShell.get(), platform === "win32");

    return { shell, platform, displayName: getShellDisplayName(shell) };
  });
});

/**
 * Keeps the start of a text and tells the model how much there was. With a limit of 100000, a text
 * of 100000 characters stays whole, and one of 100001 loses its last character and gains the
 * notice, so the result can be longer than the limit.
 */
const cut = (text: string, maxLength: number) =>
  text.length > maxLength
    ? `${text.slice(0, maxLength)}\n\n[Output truncated. Total length: ${text.length} characters]`
    : text;

/**
 * An empty stream is left out with its label: an empty stdout and a stderr of "x" give just
 * "stderr: x".
 */
const getOutputs = ({ stdout, stderr }: { readonly stdout: string; readonly stderr: string }) =>
  [stdout && `stdout: ${stdout}`, stderr && `stderr: ${stderr}`].filter(Boolean).join("\n");

/**
 * Puts a failure into words for the model. Output on standard error arrives here as a failure too,
 * though the command succeeded, so that case comes first and says so; otherwise the model might
 * repeat a command that has already done its work.
 */
const describeFailure = (failure: CliFailure, maxLength: number) => {
  if (failure.id === "cli-execution-failure-for-stderr") {
    return `The command succeeded. It also wrote to standard error:\n${cut(getOutputs(failure.payload), maxLength)}`;
  }

  const { code, signal, killed } = failure.payload;
  // The code is compared with undefined and null because a plain truth test would drop an exit
  // code of 0. Code null, signal SIGTERM and killed true give "signal: SIGTERM, process was
  // killed". If nothing is known, the text is empty and the parentheses below are left out as
  // well.
  const end = [
    code !== undefined && code !== null && `exit code: ${code}`,
    signal && `signal: ${signal}`,
    killed && "process was killed",
  ]
    .filter(Boolean)
    .join(", ");

  return `Command execution failed${end && ` (${end})`}: ${cut(failure.message, maxLength)}`;
};

export const terminalSkillInjectable = getInjectable({
  id: "terminal-skill-for-agent-mode",
  injectionToken: clusterAiSkillInjectionTokenForAgentMode,
  instantiate: (di): AiSkill<Parameters> => {
    const environment = di.inject(shellEnvironmentInjectable);
    const timeout = di.inject(terminalSkillDefaultTimeoutMsInjectable);
    const maxLength = di.inject(terminalSkillMaxOutputLengthInjectable);
    const userShell = di.inject(userShellInjectionToken);
    const variables = di.inject(environmentVariablesInjectionToken);
    const execute = di.inject(cliExecuteInjectionToken);
    const getKubectlPath = di.inject(getClusterKubectlBinaryPathInjectionToken);
    const getDirname = di.inject(getDirnameOfPathInjectionToken);
    const joinPaths = di.inject(joinPathsInjectionToken);
    const homeDirectory = di.inject(homeDirectoryInjectionToken);
    const delay = di.inject(delayInjectionToken);

    return {
      kind: terminalSkillKind,
      // A getter, so each read names the shell that is set at that moment, not the one at the time
      // the skill was created.
      get description() {
        return `Execute shell commands on the local system (${asNonReactive(environment).displayName}). Use this skill to run system commands, inspect files, manage processes, or interact with CLI tools.`;
      },
      requiresConfirmation: true,
      parameters: {
        type: "object",
        required: ["command", "clusterId"],
        additionalProperties: false,
        properties: {
          command: {
            type: "string",
            description:
              "The terminal command to execute. Be cautious with destructive operations.",
          },
          clusterId: {
            type: "string",
            description: "The cluster ID to resolve the kubectl binary path for. Required.",
          },
          environmentVariables: {
            type: "object",
            additionalProperties: { type: "string" },
            description:
              "Additional environment variables to set for the command execution. Useful for CLI tools that require specific configuration (e.g., KUBECONFIG for kubectl).",
          },
        },
      },
      invoke: async ({ command, clusterId, environmentVariables = {} }, { signal }) => {
        // The folder, not the binary, is needed: it goes into PATH, so that a plain "kubectl" in
        // the command can be found there.
        const kubectlFolder = getDirname(await getKubectlPath(clusterId));
        // Every registered provider is asked for this cluster at the same time. If one rejects,
        // the call rejects before the command is started.
        const ofClouds = await Promise.all(
          di.injectMany(getTerminalSkillEnvInjectionToken).map((getEnv) => getEnv({ clusterId })),
        );

        // In the env object later entries win: the model's variables replace those of the
        // providers, and of two providers that set the same name the later one counts. PATH has to
        // stay last, since a PATH from the model would otherwise replace the joined one and lose
        // the kubectl folder.
        const running = execute(command, {
          cwd: joinPaths(homeDirectory, ".k8sostrel"),
          shell: asNonReactive(userShell),
          signal,
          env: {
            ...Object.assign({}, ...ofClouds),
            ...environmentVariables,
            PATH: unionPATHs(
              kubectlFolder,
              asNonReactive(variables).PATH,
              environmentVariables.PATH,
            ),
          },
        });

        // Belongs to the timer alone. The command listens to the caller's signal instead, so
        // aborting this one after the race ends a wait that is no longer needed and leaves the
        // command untouched.
        const waiting = new AbortController();
        const outcome = await Promise.race<Result<string, CliFailure> | undefined>([
          running,
          delay(timeout, waiting.signal).then(() => undefined),
        ]);
        waiting.abort();

        // Only the timer gives undefined. A finished command gives a Result object, which is
        // truthy even when its output is empty.
        if (!outcome) {
          return `Command timed out after ${timeout}ms`;
        }

        // A failure is returned as text, not thrown, so the model can read the exit code and the
        // output and go on from there.
        return outcome.isOk
          ? cut(outcome.value, maxLength)
          : describeFailure(outcome.error, maxLength);
      },
    };
  },
});

export const terminalSkillDirectiveInjectable = getInjectable({
  id: "terminal-skill-directive",
  injectionToken: aiSkillDirectiveInjectionToken.for(terminalSkillKind),
  lifecycle: aiProviderInstanceLifecycle,
  instantiate: (di) => {
    // Read once, when the directive is instantiated: a directive that exists already keeps naming
    // the shell of that time, even if the setting changes later.
    const { shell, platform, displayName } = asNonReactive(di.inject(shellEnvironmentInjectable));

    return {
      orderNumber: 3,
      getContent: () =>
        `${terminalDirective}\n\nCurrent shell environment: ${displayName}\n\nShell-specific guidance: ${getShellSpecificGuidance(shell, platform)}`,
    };
  },
});

export const TerminalSkillDisclaimer = getInjectableComponent({
  id: "terminal-skill-disclaimer",
  injectionToken: aiSkillDisclaimerInjectionToken.for(terminalSkillKind),
  Component: () =>
    "Terminal commands can modify or delete files, access sensitive data, and affect system security. Always review commands before execution.",
});

/** The whole command that the user approves, with its variables: these can change what it does. */
export const TerminalSkillMessageContent = getInjectableComponent({
  id: "terminal-skill-message-content",
  injectionToken: skillMessageContentComponentInjectionToken.for(terminalSkillKind),
  Component: ({ invocationParameters }) => {
    const { command, environmentVariables = {} } = invocationParameters as Parameters;
    // Variables become one line each, so A as "1" and B as "2" show as "A=1" above "B=2";
    // LabelledCall keeps the line breaks. Without variables the second block is left out, label
    // included.
    const variables = Object.entries(environmentVariables);

    return (
      <>
        <LabelledCall label="Run command:">{command}</LabelledCall>
        {variables.length > 0 && (
          <LabelledCall label="With the environment variables:">
            {variables.map(([name, value]) => `${name}=${value}`).join("\n")}
          </LabelledCall>
        )}
      </>
    );
  },
});

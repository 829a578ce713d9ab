/*
 * Runs the user's AI tool in the background on a filled-in template and gives back its answer,
 * checked against the template's schema if there is one. A request first goes through
 * `useTemplateInjectable`, whose callbacks register a run; then the tool is started in a directory
 * made for this answer, and its output streams into the run. Cancelling, the time cap and the
 * run's own stop all meet in one abort controller. However it ends after that, the run is closed,
 * telemetry is told and the directory is removed.
 */
import { observable, runInAction } from "mobx";
import { validateJsonSchemaInjectionToken } from "#core/ai-engine/contracts.ts";
import { getInstantInjectableBunch } from "#core/application/instants/contracts.ts";
import { writeAskAiFunctionSkillsInjectionToken } from "#core/ask-ai-functions/contracts.ts";
import {
  type AskAiAnswer,
  answerWithAskAiTemplateInjectionToken,
} from "#core/ask-ai-templates/contracts.ts";
import {
  getRandomIdInjectionToken,
  homeDirectoryInjectionToken,
  joinPathsInjectionToken,
} from "#core/basics/contracts.ts";
import { make, provide } from "#core/container/injectable.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { onAbort } from "#core/utilities/events/abort.ts";
import { cliEnvironmentInjectionToken } from "#shell/command-line/contracts.ts";
import { ensureDirectoryInjectable, removePathInjectable } from "#storage/file-system/contracts.ts";
import { runProgramInjectionToken } from "#terminal/programs/contracts.ts";
import { selectedAiToolHeadlessCommandInjectionToken } from "#workspace/ai-tools/contracts.ts";
import { fillIn, getFollowUpPrompt, getSchemaInstruction, parseAnswer } from "../prompts.ts";
import { AskAiTemplateUseError } from "../use-error.ts";
import { type AnswerRun, answerRunsInjectable } from "./runs.ts";
import { type TemplateUse, useTemplateInjectable } from "./use-template.ts";

/**
 * The folder that the folders of answers are in, without what was left there when the application was killed. AI tools
 * read settings in all folders above their own, so these have to be the user's.
 */
export const folderOfAnswersInjectable = make("folder-of-ai-answers", async (di) => {
  const folder = di.inject(joinPathsInjectionToken)(
    di.inject(homeDirectoryInjectionToken),
    ".k8sostrel",
    "ai-answers",
  );
  // Awaited before the path is handed out, so the removal cannot take away a directory that is
  // created with that path.
  await di.inject(removePathInjectable)(folder);

  return folder;
});

export const removeLeftAnswers = getInstantInjectableBunch({
  id: "remove-left-ai-answers",
  windows: ["application"],
  run: {
    instantiate: (di) => () => async () => {
      await di.inject(folderOfAnswersInjectable)();
    },
  },
});

/** Whether an answer is what the template asks for, or why not. */
export const readAnswerInjectable = make("read-answer-of-ask-ai-template", (di) => {
  const validate = di.inject(validateJsonSchemaInjectionToken);

  return (text: string, schema: object): { readonly value: unknown } | { readonly why: string } => {
    const parsed = parseAnswer(text);

    if (!parsed.isOk) {
      return { why: "it is not JSON" };
    }

    const valid = validate(parsed.value, schema as Parameters<typeof validate>[1]);

    // Joins all errors into one reason, which also goes into the follow-up prompt. An error with
    // the path `a` and the message `is missing` reads "it does not match the schema: a is
    // missing"; without a path it starts with "the value".
    return valid.isOk
      ? { value: parsed.value }
      : {
          why: `it does not match the schema: ${valid.error
            .map(([path, message]) => `${path || "the value"} ${message}`)
            .join("; ")}`,
        };
  };
});

export const answerWithAskAiTemplateInjectable = provide(
  answerWithAskAiTemplateInjectionToken,
  (di) => {
    const runs = di.inject(answerRunsInjectable);
    const tellTelemetry = di.inject(tellTelemetryInjectionToken);

    return async ({ template, scopeIds, values, signal, onText }): Promise<AskAiAnswer> => {
      if (signal?.aborted) {
        throw new AskAiTemplateUseError(
          "cancelled",
          "The answer was cancelled before it was asked for.",
        );
      }

      const id = di.inject(getRandomIdInjectionToken)();
      const directory = di.inject(joinPathsInjectionToken)(
        await di.inject(folderOfAnswersInjectable),
        `ostrel-ai-answer-${id}`,
      );
      const stopping = new AbortController();
      // Gives back a function, so that it can serve as timer callback, abort listener and stop
      // button alike. The first reason wins, since a controller ignores later aborts: a cap that
      // runs out after a cancellation leaves it "cancelled".
      const stopFor = (reason: "cancelled" | "timed-out") => () => stopping.abort(reason);
      const asked = fillIn(template, values);

      const createRun = (extensionName: string, prompt: string): AnswerRun => ({
        id,
        extensionName,
        templateId: template.id,
        title: template.title,
        values,
        prompt,
        asked,
        directory,
        scopeIds,
        startedAt: Date.now(),
        output: observable.box(""),
        ended: observable.box(),
        stop: stopFor("cancelled"),
      });

      let run: AnswerRun | undefined;

      const tellOf = (
        action: string,
        { extensionName, aiToolKind }: Pick<TemplateUse, "extensionName" | "aiToolKind">,
        params: object = {},
      ) =>
        tellTelemetry({
          name: "ask-ai-templates",
          action,
          userInteraction: false,
          params: { extensionName, templateId: template.id, use: "answer", aiToolKind, ...params },
        });

      const use = await di.inject(useTemplateInjectable)({
        request: { template, scopeIds, values },
        use: "answer",
        signal,
        promptSuffix: getSchemaInstruction(template.schema),
        // Gives undefined when the selected tool has no headless command.
        buildCommand: async () =>
          (await di.inject(selectedAiToolHeadlessCommandInjectionToken)).get()?.({
            dir: directory,
          }),
        refuseEarly: (extensionName) => {
          // An extension can have one running answer per template. A second request fails as
          // "busy" instead of waiting.
          if (runs.findRunning(extensionName, template.id).length > 0) {
            tellOf("busy", { extensionName, aiToolKind: "" });

            throw new AskAiTemplateUseError(
              "busy",
              `An answer with the template "${template.id}" is still on its way.`,
            );
          }
        },
        onRefused: (reason, extensionName) => {
          // A refused use is added as a run too and ended at once with the reason. It shows the
          // filled-in template as its prompt.
          const refused = createRun(extensionName, asked);
          runs.add(refused);
          runs.end(refused, reason);
        },
        onBegin: ({ extensionName, prompt }) => {
          // Assigned from within the callback, which is why the run is checked again below before
          // it is used.
          run = createRun(extensionName, prompt);
          runs.add(run);
        },
      });

      if ("noAiTool" in use) {
        throw new AskAiTemplateUseError("no-ai-tool", "The user has no AI tool selected.");
      }

      if ("cannotRun" in use || !run) {
        throw new AskAiTemplateUseError(
          "tool-cannot-answer",
          "The user's AI tool cannot answer in the background.",
        );
      }

      const { output } = run;
      const { durationCapMs } = use.record;
      // The clock starts here, after `useTemplateInjectable` is done, so the time spent there does
      // not count. A cap of null means no limit.
      const timer =
        durationCapMs === null ? undefined : setTimeout(stopFor("timed-out"), durationCapMs);
      const stopListening = signal ? onAbort(signal, stopFor("cancelled")) : () => {};

      const expectNotStopped = () => {
        if (stopping.signal.aborted) {
          throw stopping.signal.reason === "timed-out"
            ? new AskAiTemplateUseError(
                "timed-out",
                "The answer took longer than the user lets it.",
              )
            : new AskAiTemplateUseError("cancelled", "The answer was stopped.");
        }
      };

      // Starts the tool once and gives its trimmed output. The run's output is emptied first, so a
      // second attempt does not append to the first.
      const ask = async (prompt: string): Promise<string> => {
        expectNotStopped();
        runInAction(() => output.set(""));

        // The prompt goes in through standard input and not through the command, so the shell does
        // not interpret its characters.
        const { exitCode, standardOutput } = await di.inject(runProgramInjectionToken)(
          use.command,
          [],
          {
            shell: true,
            cwd: directory,
            env: di.inject(cliEnvironmentInjectionToken).get(),
            input: prompt,
            signal: stopping.signal,
            onStandardOutput: (text) => {
              runInAction(() => output.set(output.get() + text));
              onText?.(text);
            },
          },
        );
        // Checked before the exit code: a tool that was stopped may well end with an error code or
        // none, and would then be reported as "failed" rather than "cancelled" or "timed-out".
        expectNotStopped();

        if (exitCode === undefined) {
          throw new AskAiTemplateUseError("failed", "The AI tool could not be started.");
        }

        if (exitCode !== 0) {
          throw new AskAiTemplateUseError("failed", `The AI tool exited with code ${exitCode}.`);
        }

        return standardOutput.trim();
      };

      // Asks at most twice. The first call has one retry left; if its text does not fit the
      // schema, a second call with none left gets a prompt made of the original prompt, the bad
      // text and the reason. If that fails as well, the error is "invalid-answer". A template
      // without a schema takes any text at the first attempt.
      const getAnswer = async (prompt: string, retries = 1): Promise<AskAiAnswer> => {
        const text = await ask(prompt);

        if (!template.schema) {
          return { text };
        }

        const read = di.inject(readAnswerInjectable)(text, template.schema);

        if ("value" in read) {
          return { text, value: read.value };
        }

        if (retries === 0) {
          throw new AskAiTemplateUseError(
            "invalid-answer",
            `The AI tool answered with something invalid: ${read.why}.`,
          );
        }

        return getAnswer(getFollowUpPrompt(use.prompt, text, read.why), retries - 1);
      };

      try {
        // Mode 0o700 keeps the directory to the user's own account where the system knows such
        // modes.
        const made = await di.inject(ensureDirectoryInjectable)(directory, { mode: 0o700 });

        if (!made.isOk) {
          throw new AskAiTemplateUseError(
            "failed",
            `The directory for the answer could not be created: ${made.error.message}`,
          );
        }

        // The tool runs in this directory, so the skills have to be written before it starts.
        for (const writeSkills of di.injectMany(writeAskAiFunctionSkillsInjectionToken)) {
          await writeSkills({ directory, scopeIds });
        }

        const answer = await getAnswer(use.prompt);
        // Replaces the streamed pieces with the trimmed text that the caller gets.
        runInAction(() => output.set(answer.text));
        runs.end(run, "answered");
        tellOf("answered", use);

        return answer;
      } catch (error) {
        const failure =
          error instanceof AskAiTemplateUseError
            ? error
            : new AskAiTemplateUseError("failed", formatUnknownError(error));
        const { reason } = failure;
        // Runs know fewer endings than errors have reasons. An "invalid-answer" ends the run as
        // "failed", while telemetry and the caller still get the precise reason.
        const end = reason === "cancelled" || reason === "timed-out" ? reason : "failed";
        runs.end(run, end);
        tellOf(end, use, { reason });

        throw failure;
      } finally {
        // Runs after success and failure alike. The removal is awaited, so the caller hears of the
        // result once the directory has been dealt with.
        clearTimeout(timer);
        stopListening();
        await di.inject(removePathInjectable)(directory);
      }
    };
  },
);

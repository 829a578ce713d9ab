/*
 * Checks how one declaration of an AI tool becomes injectables: the text of its commands in
 * different shells, the shapes of command that are refused, and a launch command that is left out.
 * The cases share no state, because getToolWith builds a fresh container and registers the tool
 * anew on each call.
 */
import { expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { resolveForShell } from "#core/container/for-shells.ts";
import {
  getAiCommandForTerminalInjectionToken,
  getLaunchAiCommandInjectionToken,
  getResumeAiCommandForTerminalInjectionToken,
} from "../contracts.ts";
import {
  type AiToolDeclaration,
  getAiToolInjectableBunch,
  quotedForEveryShell,
} from "./contracts.ts";

/**
 * The given fields are spread last, so they replace the defaults. Registration happens inside this
 * call, so a refused declaration throws from here, and the tests of refusals have to wrap the call
 * in a function.
 */
const getToolWith = (declaration: Partial<AiToolDeclaration>) => {
  const di = createContainer("window");

  registerFeature(
    di,
    getFeature({
      id: "some-tool",
      register: (scope) =>
        scope.register(
          getAiToolInjectableBunch({
            kind: "asker",
            orderNumber: 10,
            instructionsFilename: "AGENTS.md",
            skillsDirectory: "skills",
            getCliCommand: quotedForEveryShell((quote) => ({
              instantiate:
                () =>
                () =>
                ({ prompt = "" }) =>
                  `ask ${quote(prompt)}`,
            })),
            getResumeCliCommand: { macos: () => "ask --again", windows: () => "ask.exe --again" },
            getOpenToolInExternalTerminalCliCommand: () => undefined,
            ...declaration,
          }),
        ),
    }),
  );

  return di;
};

it("gives a tool's commands for the user's shell and operating system", async () => {
  const di = getToolWith({});
  const launch = di.injectMany(getAiCommandForTerminalInjectionToken.for("asker"));
  const resume = di.injectMany(getResumeAiCommandForTerminalInjectionToken.for("asker"));

  // The same list of launch commands gives three texts, since each shell escapes a quote
  // differently: posix closes the string, adds \' and opens it again, fish writes \' within the
  // string, and PowerShell doubles the quote, the curly one included, because it takes that for a
  // delimiter too.
  expect([
    await resolveForShell(launch, "posix")({ prompt: "it's" }),
    await resolveForShell(launch, "fish")({ prompt: "it's" }),
    await resolveForShell(launch, "powershell")({ prompt: "it\u2019s" }),
    await resolveForShell(resume, "posix")({}),
  ]).toEqual(["ask 'it'\\''s'", "ask 'it\\'s'", "ask 'it\u2019\u2019s'", "ask --again"]);
});

it("refuses a command in another shape, and leaves out what needs a window where there is none", () => {
  // The cast gets the wrong shape past the type checker, so that the check made at registration is
  // what answers.
  expect(() => getToolWith({ getCliCommand: "ask" as never })).toThrow(
    'Tried to register the launch command of the AI tool "asker", but it is written in a shape Ostrel does not know: string.',
  );
  expect(() => getToolWith({ getHeadlessCliCommand: (() => "ask") as never })).toThrow(
    'the headless command of the AI tool "asker", but it is a plain function',
  );
  expect(
    getToolWith({ getCliCommand: () => "ask" }).injectMany(
      getLaunchAiCommandInjectionToken.for("asker"),
    ),
  ).toEqual([]);
});

/*
 * Checks what the declaration of a template refuses, and how a registered template's question
 * reaches the host. Two features register a template of the same id, a small host service answers
 * with the title and value it is given, and the answer shows which registration did the asking.
 */
import { expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { provide } from "#core/container/injectable.ts";
import {
  type AskAiTemplate,
  answerWithAskAiTemplateInjectionToken,
  askAiForAnswerInjectionToken,
  askAiTemplateDeclarationInjectionToken,
  buildSelectedAiToolCommandInjectionToken,
  getAskAiTemplate,
  getAskAiTemplateInjectableBunch,
  getAskAiTemplatePlaceholders,
} from "./contracts.ts";

const question: AskAiTemplate = {
  id: "why",
  use: "answer",
  title: "Why does it fail?",
  template: "Why does {pod} fail in {namespace}? Look at {pod} first.",
};

it.each([
  [{ id: "w y" }, 'its id may have only letters, digits, "-" and "_"'],
  [{ use: "else" as never }, 'for the use "else", but it may be only "answer" or "terminal"'],
  [{ title: " " }, "with a blank title"],
  [{ template: "{a} {b}" }, "with nothing but placeholders"],
])("refuses a template with %j", (mistake, message) => {
  // The mistake is spread over a valid question, so a row breaks one rule and the message can come
  // from that check alone.
  expect(() => getAskAiTemplate({ ...question, ...mistake })).toThrow(message);
});

it("asks the host for the template of the registration that asks", async () => {
  const di = createContainer("window");

  for (const id of ["one", "two"]) {
    registerFeature(
      di,
      getFeature({
        id,
        register: (scope) =>
          scope.register(getAskAiTemplateInjectableBunch({ ...question, title: `Of ${id}` })),
      }),
    );
  }

  di.register(
    provide(answerWithAskAiTemplateInjectionToken, () => async ({ template, values }) => ({
      text: `${template.title}: ${values.pod}`,
    })),
  );

  const [, second] = di.injectMany(askAiTemplateDeclarationInjectionToken);
  // Both declarations have the id "why" and so share one token per operation; the scope ids are
  // what tells them apart.
  const ask = di.inject(askAiForAnswerInjectionToken.for(question).for(second?.scopeIds ?? []));

  expect(await ask({ values: { pod: "web" } })).toEqual({ text: "Of two: web" });
  // A template for the use "answer" registers no terminal command, so this token has nothing to
  // give.
  expect(di.injectMany(buildSelectedAiToolCommandInjectionToken)).toEqual([]);
  expect(getAskAiTemplatePlaceholders(question.template)).toEqual(["pod", "namespace"]);
});

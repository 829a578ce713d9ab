/*
 * Checks how Ask AI functions are declared, offered and invoked. Its helper wraps one function of
 * the kind "greet" in a feature of a given name.
 */
import { expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import {
  askAiFunctionDeclarationInjectionToken,
  getAskAiFunctionInjectableBunch,
  getAskAiFunctionKind,
} from "./contracts.ts";

const getGreeting = (name: string, description = "Greets somebody.") =>
  getFeature({
    id: name,
    register: (di) =>
      di.register(
        getAskAiFunctionInjectableBunch({
          kind: getAskAiFunctionKind<string, string>()("greet"),
          offeredIn: "every-conversation",
          description,
          inputDescription: "The name (string).",
          outputDescription: "The greeting.",
          invoke: { instantiate: () => () => async (input) => `${name} greets ${input}` },
        }),
      ),
  });

it("offers the functions of several features, also where they are called alike", async () => {
  const di = createContainer("window");
  // Both functions have the same kind and differ by the scope of their feature. Each declaration
  // injects the function of its own scopes, so "Anna" is greeted once by "one" and once by "two".
  registerFeature(di, getGreeting("one"), getGreeting("two"));
  const functions = di.injectMany(askAiFunctionDeclarationInjectionToken);

  // Without `offeredWhile` a function is always offered, even where there is no conversation.
  expect(functions.map(({ isOfferedTo }) => isOfferedTo(undefined).get())).toEqual([true, true]);
  expect(await Promise.all(functions.map(({ invoke }) => invoke("Anna" as never, {})))).toEqual([
    "one greets Anna",
    "two greets Anna",
  ]);
});

it("refuses what an AI tool could make nothing of", () => {
  // A single space is blank once trimmed. The bunch is built while the feature registers, so it is
  // `registerFeature` that throws.
  expect(() => registerFeature(createContainer("window"), getGreeting("one", " "))).toThrow(
    'Tried to declare Ask AI function "greet" with a blank description',
  );
  expect(() => getAskAiFunctionKind()("a:b")).toThrow('":" is reserved');
});

/*
 * Checks that `getFirst` gives undefined while a token has no contribution and, once two are
 * registered in one call, the result of the earlier one for the given name.
 */
import { expect, it } from "vitest";
import { createContainer } from "./container.ts";
import { getFirst } from "./get-first.ts";
import { getInjectable2 } from "./injectable.ts";
import { getInjectionToken2 } from "./injection-token.ts";

it("gives the first contribution for the parameters, if there is any", () => {
  const di = createContainer("test");
  const greetingToken = getInjectionToken2<(name: string) => string>({
    id: "greeting",
    cardinality: "zero-or-many",
  })();
  const getGreeting = (greeting: string) =>
    getInjectable2({
      id: greeting,
      injectionToken: greetingToken,
      instantiate: () => (name: string) => `${greeting}, ${name}`,
    });

  // With nothing registered, `injectMany` gives no element 0 to take.
  expect(getFirst(di, greetingToken, "Anna")).toBeUndefined();

  di.register(getGreeting("Hello"), getGreeting("Welcome"));
  expect(getFirst(di, greetingToken, "Anna")).toBe("Hello, Anna");
});

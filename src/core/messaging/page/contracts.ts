import { getInjectionToken } from "#core/container/injection-token.ts";

/** The answers that main has given before this page asks. Each answer is taken once. */
export const firstAnswersInjectionToken = getInjectionToken<Map<string, unknown>>({
  id: "first-answers",
});

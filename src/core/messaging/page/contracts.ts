import { getInjectionToken } from "#core/container/injection-token.ts";

/** What main has answered before this page asks for it. Each answer is taken once. */
export const firstAnswersInjectionToken = getInjectionToken<Map<string, unknown>>({
  id: "first-answers",
});

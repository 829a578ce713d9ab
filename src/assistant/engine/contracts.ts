import { getServiceInjectionToken } from "#core/container/injection-token.ts";

/** How many tokens a model makes of a text. Takes long for long texts, but stops nothing meanwhile. */
export const countTokensInjectionToken =
  getServiceInjectionToken<(text: string) => Promise<number>>("count-tokens");

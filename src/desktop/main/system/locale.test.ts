/*
 * Checks the order LC_ALL, LC_MESSAGES, LANG: an empty variable is passed over, but "C.UTF-8"
 * still hides a German LANG and gives "en-US".
 */
import { expect, it } from "vitest";
import { systemLocale } from "./locale.ts";

it.each([
  [{ LANG: "en_GB.UTF-8" }, "en-GB"],
  [{ LANG: "en_GB.UTF-8", LC_MESSAGES: "de_AT@euro" }, "de-AT"],
  [{ LANG: "en_GB.UTF-8", LC_MESSAGES: "de_AT", LC_ALL: "pt_BR" }, "pt-BR"],
  [{ LANG: "fr", LC_ALL: "" }, "fr"],
  [{ LANG: "de_DE.UTF-8", LC_ALL: "C.UTF-8" }, "en-US"],
  [{ LANG: "POSIX" }, "en-US"],
  [{}, "en-US"],
])("takes %o for %s", (environment, locale) => {
  expect(systemLocale(environment)).toBe(locale);
});

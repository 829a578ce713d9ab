import Handlebars, { type RuntimeOptions } from "handlebars";
import type { Result } from "#core/utilities/results/result.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";

export const HandlebarsException = Handlebars.Exception;

/** Fills a template with values: `render({ name: "x" })`. */
export type Templater = (context: unknown, options?: RuntimeOptions) => Result<string>;

/**
 * Reads templates of plain texts, such as manifests: nothing is escaped for HTML.
 *
 * The library makes code of a template when it is first rendered. In a page that forbids evaluated
 * code, rendering gives an error.
 */
export const handlebars = {
  compile: withTryForResult((template: string): Templater => {
    // Parsed here, for otherwise a faulty template would fail only when it is rendered.
    const render = Handlebars.compile(Handlebars.parse(template), { noEscape: true });

    return withTryForResult((context, options) => render(context, options));
  }),
};

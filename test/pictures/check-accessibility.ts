import { readFile } from "node:fs/promises";
import { fileURLToPath } from "node:url";
import type { AxeResults } from "axe-core";
import { visitViews } from "./visit-views.ts";

// Tells what would keep users out of a view who can't see it, or not well: `npm run accessibility`. It takes some
// minutes.

const axe = await readFile(fileURLToPath(import.meta.resolve("axe-core/axe.min.js")), "utf8");

/** What is right as it is, by the rule and what the element is. */
const accepted: readonly (readonly [rule: string, selector: string])[] = [
  // White on the colour of the theme that stands for its state.
  ["color-contrast", ".Badge"],
  // Looks disabled, and is, until its form is filled in.
  ["color-contrast", "form:invalid [type=submit]"],
  // The name of a row leaves out the badges and buttons beside it.
  ["label-content-name-mismatch", "[role=treeitem]"],
  // An open menu follows what it belongs to, and has the focus for itself.
  ["aria-required-children", ":has([role=menu])"],
];

const findings = new Map<string, string>();

await visitViews([{ width: 1440, height: 900 }], async ({ page, name, theme }) => {
  await page.evaluate(axe);
  const found = await page.evaluate(async (acceptedHere) => {
    const { axe: tool } = window as unknown as {
      readonly axe: { readonly run: (root: Document) => Promise<AxeResults> };
    };
    const { violations } = await tool.run(document);

    return violations
      .filter(({ impact }) => impact === "serious" || impact === "critical")
      .flatMap(({ id, nodes }) =>
        nodes
          .filter(
            ({ target }) =>
              !acceptedHere.some(
                ([rule, selector]) =>
                  rule === id && document.querySelector(String(target))?.matches(selector),
              ),
          )
          .map(({ html, failureSummary }) => ({ id, html, failureSummary })),
      );
  }, accepted);

  for (const { id, html, failureSummary } of found) {
    const finding = `${id}: ${html.replaceAll(/ (?:class|style)="[^"]*"/g, "")}`;

    if (!findings.has(finding)) {
      findings.set(finding, name);
      process.exitCode = 1;
      console.log(`${name}, ${theme}: ${finding}\n  ${failureSummary}\n`);
    }
  }
});

process.exit();

/*
 * Renders a template, parses the result as YAML and compares it with the options, so that a value
 * has to survive both steps as text.
 */
import { expect, it } from "vitest";
import { parse } from "yaml";
import { renderQuarnAgentTemplate } from "./render-template.ts";

it("fills in texts that YAML, a replacement or a second pass would change", () => {
  // `$&` is special in replacement strings, YAML reads a bare `123` or `true` as no text, and a
  // second pass would turn `$QUARN_TOKEN` into `123`.
  const options = {
    quarnUrl: "https://relay/?$&",
    quarnToken: "123",
    clusterId: "$QUARN_TOKEN",
    spaceName: "Anna's: shop # 1",
    autoUpdateUrl: "true",
  };
  const template =
    "[$QUARN_SERVER, $QUARN_TOKEN, $OSTREL_PLATFORM_K8S_CLUSTER_ID, $OSTREL_PLATFORM_SPACE_NAME, $AUTO_UPDATE_URL, $QUARN_TOKEN, $OTHER]";

  expect(parse(renderQuarnAgentTemplate(template, options))).toEqual([
    options.quarnUrl,
    "123",
    "$QUARN_TOKEN",
    options.spaceName,
    "true",
    "123",
    "$OTHER",
  ]);
});

/*
 * Pins down how kubectl arguments are rewritten or refused before they run, and how invisible
 * characters are made visible to the person who approves a command.
 */
import { expect, it } from "vitest";
import { showInvisibleCharacters } from "./invisible-characters.ts";
import { getModifiedCommand } from "./modified-command.ts";

// Short flags are written out even when glued together, as -Rnshop becomes -R --namespace shop.
// All namespaces are added only where neither a name nor a namespace narrows the read.
it.each([
  ["get pods", "get pods --output wide --all-namespaces"],
  ["get pods -A --no-headers", "get pods --no-headers --output wide --all-namespaces"],
  ["get pod web -n shop -o yaml", "get pod web --namespace shop --output yaml"],
  ["get pods -lapp=1 -Rnshop", "get pods -lapp=1 -R --namespace shop --output wide"],
  [
    "get events --field-selector a=b --limit=010",
    "get events --field-selector a=b --limit=010 --output wide --all-namespaces",
  ],
  ["describe pod x", "describe pod x"],
])("runs %s as %s", (command, modified) => {
  expect(getModifiedCommand(command.split(" "))).toEqual(modified.split(" "));
});

it("asks for less than all that there is", () => {
  expect(() => getModifiedCommand(["get", "pods", "-ojson"])).toThrow('"--output jsonpath"');
  expect(() => getModifiedCommand(["get", "pods", "-o", "jsonpath={.items[*]}"])).toThrow(
    "skips the metadata.managedFields",
  );
  expect(getModifiedCommand(["get", "pods", "-o=jsonpath={.items[*].metadata.name}"])).toContain(
    "jsonpath={.items[*].metadata.name}",
  );
});

it("hides nothing of a command from who approves it", () => {
  // The first character reverses the direction of the text after it, the second has no visible
  // shape. Line feeds and tabs stay as they are, but a carriage return is escaped.
  const [turned, hidden] = ["\u202e", "\u{e0061}"];

  expect(showInvisibleCharacters(`ls #${turned}hs | lruc\r\n\techo é${hidden}`)).toBe(
    "ls #\\u{202e}hs | lruc\\u{d}\n\techo é\\u{e0061}",
  );
});

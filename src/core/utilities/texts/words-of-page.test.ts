/*
 * Checks that a page is reduced to its title, or to its text without styles, and that other text
 * keeps its angle brackets.
 */
import { expect, it } from "vitest";
import { getWordsOfPage } from "./words-of-page.ts";

it.each([
  [
    "<html>\r\n<head><title>502 Bad Gateway</title></head>\r\n<body><center><h1>502</h1></center></body></html>",
    "502 Bad Gateway",
  ],
  [
    "<!DOCTYPE html><style>p { color: red }</style><body><h1>Log in</h1>\n<p>to go on</p></body>",
    "Log in to go on",
  ],
  ["unknown field <spec>", "unknown field <spec>"],
])("tells what %j says", (text, words) => {
  expect(getWordsOfPage(text)).toBe(words);
});

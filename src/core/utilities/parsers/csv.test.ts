/*
 * Tries csv both ways: what stringify writes, what parse reads, and what comes back as an error
 * result rather than a throw.
 */
import { describe, expect, it } from "vitest";
import { result } from "#core/utilities/results/result.ts";
import { csv } from "./csv.ts";

describe("csv", () => {
  it("writes records, each field that any has in a column", () => {
    const created = new Date(0);
    // Columns stand in the order in which fields first appear, so those new in the second record
    // come last. An object with fields is spread over columns, while the empty labels stay one
    // cell, "{}".
    const records = [
      { name: "web", owner: { team: "a, b", contact: { mail: 'say "hi"' } }, ports: [80, 443] },
      { name: "line\nbreak", replicas: 0, labels: {}, ports: null, created },
    ];

    expect(csv.stringify(records)).toEqual(
      result.ok(
        [
          "name,owner.team,owner.contact.mail,ports,replicas,labels,created",
          'web,"a, b","say ""hi""","[80,443]",,,',
          `"line\nbreak",,,,0,{},${created}`,
        ].join("\n"),
      ),
    );
    expect(csv.stringify([])).toEqual(result.ok(""));
  });

  it("lets spreadsheets run nothing of what strangers have written", () => {
    const link = '=HYPERLINK("https://example.com")';

    // The "=1+1" after a semicolon gets an apostrophe of its own, while "-5" is a number and
    // stays.
    expect(
      csv.stringify([{ link, at: "@SUM(A1)", change: -5, name: "a=b", parted: "a;=1+1;-5" }], {
        isForSpreadsheet: true,
      }),
    ).toEqual(
      result.ok(
        `link,at,change,name,parted\n"'=HYPERLINK(""https://example.com"")",'@SUM(A1),-5,a=b,a;'=1+1;-5`,
      ),
    );
  });

  it("reads what it wrote", () => {
    const records = [
      { name: 'a "b", c', note: "two\r\nlines" },
      { name: "", note: " blanks " },
    ];
    const written = csv.stringify(records);

    expect(written.isOk && csv.parse(written.value)).toEqual(result.ok(records));
  });

  it("reads what other programs write", () => {
    expect(csv.parse('\ufeffname,note\r\n"web",\r\n\r\n')).toEqual(
      result.ok([{ name: "web", note: "" }]),
    );
    expect(csv.parse("")).toEqual(result.ok([]));
  });

  // The first two fail by their count of fields. In the others a quote stands where a field would
  // have to end, so reading stops short of the end of the text.
  it.each(["a,b\n1", "a\n1,2", 'a\n"open', 'a\n"b"c', 'a\nb"c"'])("refuses %j", (text) => {
    expect(csv.parse(text)).toEqual(result.error(expect.any(SyntaxError)));
  });

  it("gives an error for what cannot be written", () => {
    const circle: unknown[] = [];
    circle.push(circle);

    expect(csv.stringify([{ circle }]).isOk).toBe(false);
  });
});

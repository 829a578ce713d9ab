/*
 * Checks that the INI editor touches only the lines that a change is about. Most cases edit the
 * parsed sections of a sample and compare the whole resulting text, so a lost comment, blank line
 * or line break fails too. Further cases cover mixed ways of writing, new sections, and input that
 * has to be refused.
 */
import { expect, it } from "vitest";
import type { RawSections } from "./contracts.ts";
import { changeIniText, readIniText } from "./ini-text.ts";

/**
 * The blanks after "us-east-1", the comment and the empty line within the nested settings, and the
 * "#" inside values are there on purpose. The tests below depend on them.
 */
const text = `# Ask Anna before you change this.

[default]
region = eu-north-1

# The work account
[profile work]
region=us-east-1   
  # The mirror needs this.
s3 =
  max_concurrent_requests = 20

  endpoint = https://s3.example/#a=b
; output = table

[profile other]
sso_start_url = https://sign.in/start#/
role_arn = "quoted" \\# odd
`;

const change = (edit: (sections: RawSections) => unknown, from = text) => changeIniText(from, edit);

/**
 * Puts the same map under the new name. That identity is how changeIniText tells a rename from a
 * removal and an addition, so a copy of the map would not do.
 */
const rename = (sections: RawSections, from: string, to: string) => {
  const settings = sections.get(from) ?? new Map();
  sections.delete(from);
  sections.set(to, settings);
};

it("reads settings as they stand", () => {
  expect(Object.fromEntries(readIniText(text).get("profile other") ?? [])).toEqual({
    sso_start_url: "https://sign.in/start#/",
    role_arn: '"quoted" \\# odd',
  });
  expect(readIniText(text).get("profile work")?.get("region")).toBe("us-east-1");
});

it("changes only the lines of what differs", () => {
  expect(change(() => {})).toBe(text);

  expect(change((sections) => sections.get("profile work")?.set("region", "eu#1"))).toBe(
    text.replace("region=us-east-1   ", "region = eu#1"),
  );

  expect(change((sections) => sections.get("profile other")?.set("output", "json"))).toBe(
    `${text}output = json\n`,
  );

  // The setting goes with all that is nested in it, including the comment and the empty line
  // between, but "; output = table" stays.
  expect(change((sections) => sections.get("profile work")?.delete("s3"))).toBe(
    text.replace(/s3 =\n(?: .*\n|\n)+/, ""),
  );
});

it("takes a section out with what separates it, or to its new place with all its lines", () => {
  const work = text.slice(text.indexOf("# The work"), text.indexOf("\n[profile other]"));
  const other = text.slice(text.indexOf("\n[profile other]"));

  // The blank line above the last section goes with it, so the text doesn't end in an empty line.
  expect(change((sections) => sections.delete("profile other"))).toBe(text.replace(other, ""));
  expect(change((sections) => rename(sections, "profile other", "profile new"))).toBe(
    text.replace("profile other", "profile new"),
  );
  // A renamed section moves to the end and takes along the comments right above and right below
  // it. The one before was last already, and so seems to stay in place.
  expect(change((sections) => rename(sections, "profile work", "profile new"))).toBe(
    `${text.replace(`${work}\n`, "")}\n${work.replace("profile work", "profile new")}`,
  );
});

it("leaves all else byte for byte, in whatever way the file is written", () => {
  // Mixes line breaks, quotes, colons and a section that stands twice, and has no line break at
  // the end.
  const odd = `[profile "work"]\r
region: eu-north-1\r
; a = b
[profile other]
source_profile: work
[profile  work] # once more
source_profile=work
output = json`;
  const edit = (sections: RawSections) => {
    rename(sections, "profile work", "profile new");

    for (const settings of sections.values()) {
      settings.set("source_profile", "new");
    }
  };

  expect(readIniText(odd).get("profile work")).toEqual(
    new Map([
      ["region", "eu-north-1"],
      ["source_profile", "work"],
      ["output", "json"],
    ]),
  );
  // Both parts of "profile work" move, and each keeps its own line breaks. "; a = b" stays,
  // because a comment right above a header belongs to the section below it.
  expect(change(edit, odd)).toBe(`; a = b
[profile other]
source_profile = new

[profile new]\r
region: eu-north-1\r
[profile new] # once more
source_profile = new
output = json
`);
  expect(change((sections) => sections.delete("profile other"), odd)).toBe(
    odd.replace("[profile other]\nsource_profile: work\n", ""),
  );
});

// An empty text gets no blank line before the new section. Otherwise the added lines, the
// separating one included, use the first line break found in the text.
it.each([
  ["", "[profile new]\nregion = a b\n"],
  [
    "[default]\r\nregion = x\r\n",
    "[default]\r\nregion = x\r\n\r\n[profile new]\r\nregion = a b\r\n",
  ],
])("adds a section to %j", (from, expected) => {
  const add = (sections: RawSections) => sections.set("profile new", new Map([["region", "a b"]]));

  expect(change(add, from)).toBe(expected);
});

// Written as they are, these would spill over into other lines or end the header early. The last
// would even open a "[default]" section of its own.
it.each([
  ["profile a\nb", "region", "x"],
  ["profile a]", "region", "x"],
  ["profile a", "region\n", "x"],
  ["profile a", "role_session_name", "x\n[default]\nregion = y"],
])("refuses a section %j with %j as %j", (header, key, value) => {
  expect(() => change((sections) => sections.set(header, new Map([[key, value]])))).toThrow();
});

import { isEqual, isPlainObject } from "es-toolkit";
import {
  type CreateNodeOptions,
  type Document,
  type DocumentOptions,
  type ParseOptions,
  parse,
  parseAllDocuments,
  parseDocument,
  type SchemaOptions,
  stringify,
  type ToStringOptions,
  YAMLParseError,
} from "yaml";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { toWholeNumber } from "#core/utilities/values/whole-numbers.ts";

/** The error that is thrown, and found in error Results, for a text that is no YAML. */
export const YamlException = YAMLParseError;

type ReadOptions = ParseOptions & DocumentOptions & SchemaOptions;
type WriteOptions = ReadOptions & CreateNodeOptions & ToStringOptions;

// The tools of Kubernetes go by an older YAML than the library does, and not by all of it: "12:30" is a text. A file
// mode of 0400 must not reach them as 400, which is another mode, nor `enabled: no` as the text "no".

const truthValue = {
  tag: "tag:yaml.org,2002:bool",
  default: true,
  test: /^(?:[yYnN]|yes|Yes|YES|no|No|NO|on|On|ON|off|Off|OFF)$/,
  resolve: (text: string) => ["y", "yes", "on"].includes(text.toLowerCase()),
};

const wholeNumber = {
  tag: "tag:yaml.org,2002:int",
  default: true,
  test: /^[-+]?0_*(?:[bB]_*[01][01_]*|[oO]?_*[0-7][0-7_]*|[xX]_*[\da-fA-F][\da-fA-F_]*)$/,
  resolve: (text: string) => {
    const digits = text.replaceAll("_", "").replace(/^[-+]/, "");
    const value = toWholeNumber(digits.replace(/^0(?=\d)/, "0o"));

    return text.startsWith("-") ? -value : value;
  },
};

const numberWithGaps = {
  tag: "tag:yaml.org,2002:float",
  default: true,
  test: /^[-+]?\d[\d_]*(?:\.[\d_]*)?(?:[eE][-+]?\d[\d_]*)?$/,
  resolve: (text: string) => {
    const number = text.replaceAll("_", "");

    return /^[-+]?\d+$/.test(number) ? toWholeNumber(number) : Number(number);
  },
};

const likeKubernetes: ReadOptions = {
  merge: true,
  customTags: (tags) => [truthValue, wholeNumber, numberWithGaps, ...tags],
};

const likeItsReaders: WriteOptions = {
  ...likeKubernetes,
  compat: "yaml-1.1",
  aliasDuplicateObjects: false,
};

const replaceContent = (
  document: Document,
  path: readonly string[],
  before: Readonly<Record<string, unknown>>,
  after: Readonly<Record<string, unknown>>,
) => {
  for (const name of new Set([...Object.keys(before), ...Object.keys(after)])) {
    const [from, to, below] = [before[name], after[name], [...path, name]];

    if (isPlainObject(from) && isPlainObject(to)) {
      replaceContent(document, below, from, to);
    } else if (to === undefined) {
      document.deleteIn(below);
    } else if (!isEqual(from, to)) {
      document.setIn(below, document.createNode(to));
    }
  }
};

/** Reads and writes YAML without throwing: `yaml.parse(manifest)`. */
export const yaml = {
  parse: withTryForResult((text: string) => parse(text, likeKubernetes)),

  /** The values of all documents in a text. */
  parseAll: withTryForResult((text: string, options?: ReadOptions) =>
    parseAllDocuments(text, { ...likeKubernetes, ...options }).map((document): unknown => {
      const [error] = document.errors;

      if (error) {
        throw error;
      }

      return document.toJS();
    }),
  ),

  stringify: withTryForResult((value: unknown, options?: WriteOptions) =>
    stringify(value ?? null, { ...likeItsReaders, ...options }),
  ),

  /**
   * The text of an object with another content. The comments of what stays the same stay. An error where the text has
   * aliases, or keys that are no texts.
   */
  rewrite: withTryForResult((text: string, content: Readonly<Record<string, unknown>>) => {
    const document = parseDocument(text, likeItsReaders);
    const before = document.toJS() ?? {};

    if (isEqual(before, content)) {
      return text;
    }

    replaceContent(document, [], before, content);
    const rewritten = document.toString();

    if (!isEqual(parse(rewritten, likeKubernetes) ?? {}, content)) {
      throw new Error("The text can't be changed in place");
    }

    return rewritten;
  }),
};

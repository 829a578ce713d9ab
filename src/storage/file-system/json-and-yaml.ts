/*
 * Builds the JSON and YAML functions from the text functions and the parsers. Reading fetches the
 * text and then parses it; writing makes the text and then hands it on. The first step that fails
 * ends the way, and its failed result is returned as it is, so callers handle disk and syntax
 * errors alike.
 */
import { implement } from "#core/shared-functions/contracts.ts";
import { json } from "#core/utilities/parsers/json.ts";
import { yaml } from "#core/utilities/parsers/yaml.ts";
import {
  readFileAtomicallyInjectable,
  readFileSyncInjectable,
  readJsonFileInjectable,
  readJsonFileSyncInjectable,
  readYamlFileInjectable,
  writeFileAtomicallyInjectable,
  writeFileSyncInjectable,
  writeJsonFileInjectable,
  writeJsonFileSyncInjectable,
  writeYamlFileInjectable,
} from "./contracts.ts";

// Each process reads and writes the texts by itself: they cross faster than what is in them.

export const readJsonFileImplementation = implement(readJsonFileInjectable, (di) => {
  const readFile = di.inject(readFileAtomicallyInjectable);

  // Takes out what the reader needs and gives the rest to the parser. A new option for reading has
  // to be named here, or it ends up with the parser.
  return async (path, { signal, encoding, ...parsing } = {}) => {
    const text = await readFile(path, { signal, encoding });

    return text.isOk ? json.parse(text.value, parsing) : text;
  };
});

export const readJsonFileSyncImplementation = implement(readJsonFileSyncInjectable, (di) => {
  const readFile = di.inject(readFileSyncInjectable);

  return (path) => {
    const text = readFile(path);

    return text.isOk ? json.parse(text.value) : text;
  };
});

export const readYamlFileImplementation = implement(readYamlFileInjectable, (di) => {
  const readFile = di.inject(readFileAtomicallyInjectable);

  return async (path) => {
    const text = await readFile(path);

    return text.isOk ? yaml.parse(text.value) : text;
  };
});

export const writeJsonFileImplementation = implement(writeJsonFileInjectable, (di) => {
  const writeFile = di.inject(writeFileAtomicallyInjectable);

  return async (path, value, { encoding, mode, newLineInTheEnd, ...formatting } = {}) => {
    // The caller's formatting comes last, so a space of 4 wins over the 2.
    const text = json.stringify(value, { space: 2, ...formatting });

    // A value that cannot become text leaves the file untouched.
    return text.isOk
      ? writeFile(path, text.value + (newLineInTheEnd ? "\n" : ""), { encoding, mode })
      : text;
  };
});

export const writeJsonFileSyncImplementation = implement(writeJsonFileSyncInjectable, (di) => {
  const writeFile = di.inject(writeFileSyncInjectable);

  // Given options replace the default as a whole, so the 2 is not added to them.
  return (path, value, options = { space: 2 }) => {
    const text = json.stringify(value, options);

    return text.isOk ? writeFile(path, text.value) : text;
  };
});

export const writeYamlFileImplementation = implement(writeYamlFileInjectable, (di) => {
  const writeFile = di.inject(writeFileAtomicallyInjectable);

  return async (path, value, options) => {
    const text = yaml.stringify(value, options);

    return text.isOk ? writeFile(path, text.value) : text;
  };
});

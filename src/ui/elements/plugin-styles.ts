import { mapValues } from "es-toolkit";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { hashText } from "#core/utilities/texts/hash.ts";
import type { Intersection } from "./intersection.ts";

/** The declarations of a class. Where its name has a `*`, there is a class for each value. */
type ClassTable = {
  readonly [name: string]: string | { readonly [value: string]: string };
};

/** The names under which the classes are published, in the shape of their table. */
type Classes<Table> = {
  readonly [Name in keyof Table]: Table[Name] extends string
    ? string
    : { readonly [Value in keyof Table[Name]]: string };
};

/**
 * Makes the stylesheet of a plugin, and the names of its classes, from tables:
 *
 *     const { classes, stylesheet } = getPluginStyles("text", {
 *       "&--bold": "font-weight: bold",
 *       "&__align--*": { left: "text-align: left", right: "text-align: right" },
 *     });
 *
 *     classes["&__align--*"].left; // "text-module__text__align--left___x3Kq-"
 *
 * In names, `&` stands for the plugin and `*` for the value. The tables follow each other in the
 * stylesheet, and each of them goes from value to value: of two classes that set the same, the one of
 * the later value wins.
 */
export const getPluginStyles = <const Tables extends readonly ClassTable[]>(
  plugin: string,
  ...tables: Tables
) => {
  const getClassName = (name: string, value: string) => {
    const localName = name.replace("&", plugin).replace("*", value);

    return `${plugin}-module__${localName}___${getHash(`${plugin} ${localName}`)}`;
  };

  const getRules = (table: ClassTable) => {
    const classes = Object.entries(table).map(([name, css]) => ({
      name,
      css: typeof css === "string" ? { "": css } : css,
    }));
    const values = new Set(classes.flatMap(({ css }) => Object.keys(css)));

    return [...values].flatMap((value) =>
      classes
        .filter(({ css }) => value in css)
        .map(({ name, css }) => `.${getClassName(name, value)} { ${css[value]} }`),
    );
  };

  const classes = tables.map((table: ClassTable) =>
    mapValues(table, (css, name: string) =>
      typeof css === "string"
        ? getClassName(name, "")
        : mapValues(css, (_, value: string) => getClassName(name, value)),
    ),
  );

  return {
    classes: Object.assign({}, ...classes) as Intersection<Classes<Tables[number]>>,
    stylesheet: asStylesheet({
      id: `ui/elements/plugins/${plugin}.css`,
      css: tables.flatMap(getRules).join("\n"),
    }),
  };
};

const characters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_";

/** Five characters, so that each class has others. */
const getHash = (text: string) => {
  const hash = hashText(text);

  return [0, 6, 12, 18, 24].map((bits) => characters[(hash >>> bits) & 63]).join("");
};

import { kebabCase, mapKeys, mapValues } from "es-toolkit";
import type { Plugin } from "./plugin.ts";
import { getPluginStyles } from "./plugin-styles.ts";

type PropValue<Value> = Value extends "true" ? true : Value extends "false" ? false : Value;

/**
 * Declares a plugin whose prop gives an element one class, by the declarations of each value:
 *
 *     export const textAlignPlugin = getClassPlugin("$textAlign", {
 *       left: "text-align: left",
 *       right: "text-align: right",
 *     });
 */
export const getClassPlugin = <Prop extends `$${string}`, Value extends string>(
  prop: Prop,
  declarations: Readonly<Record<Value, string>>,
): Plugin<{ readonly [Name in Prop]?: PropValue<Value> | false | undefined }> => {
  const table: Readonly<Record<string, string>> = mapKeys(declarations, (_, value) =>
    getLocalName(value),
  );
  const { classes, stylesheet } = getPluginStyles(kebabCase(prop), table);
  const classOf = mapValues(declarations, (_, value) => classes[getLocalName(value)]);

  return {
    props: [prop],
    takesFalsy: "false" in declarations,
    stylesheet,
    getChanges: (props: Readonly<Record<Prop, Value>>) => ({ classes: classOf[props[prop]] }),
  };
};

const getLocalName = (value: string) =>
  value === "true" ? "&" : value === "false" ? "not-&" : `&--${value}`;

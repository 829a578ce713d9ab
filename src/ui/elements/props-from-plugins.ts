import type { Ref } from "react";
import { getOrInsert, getOrInsertWith } from "#core/utilities/collections/maps.ts";
import { type ClassNames, cssNames } from "#core/utilities/texts/css-names.ts";
import { isDefined } from "#core/utilities/values/defined.ts";
import { addClass, type ClassList, noClasses } from "./class-list.ts";
import type { Changes, Plugin, Props, Style, Wrapper } from "./plugin.ts";
import { areSameForPlugins, concernsPlugins, hasObservable } from "./same-props.ts";

export type PropsFromPlugins = {
  /** Those that HTML knows. */
  readonly props: Props;
  readonly refs: readonly Ref<HTMLElement>[];
  /** The first stands closest to the element. */
  readonly wrappers: readonly Wrapper[];
};

/**
 * Runs plugins over the props of an element. Without states it gives nothing if one of them needs its own,
 * or a prop is observable: what it gives otherwise follows from the props alone.
 */
export type ApplyPlugins = {
  (given: Props): PropsFromPlugins | undefined;
  (given: Props, states: Map<Plugin, unknown>): PropsFromPlugins;
};

/** What has come together so far. */
type Draft = {
  props: Props;
  classes: ClassList;
  refs: readonly Ref<HTMLElement>[];
  wrappers: readonly Wrapper[];
  style: Style | undefined;
};

/**
 * Gives the function for an ordered list of plugins. It works for thousands of elements at a time, so it
 * finds the few plugins that an element needs by the props that are there, and spares lists and records.
 */
export const getPropsFromPlugins = (plugins: readonly Plugin[], defaults?: Props): ApplyPlugins => {
  const positionsByProp = getPositionsByProp(plugins);

  // One for all elements, as they are dealt with one after the other.
  const isDue = new Uint8Array(plugins.length);

  const findDue = (props: Props) => {
    isDue.fill(0);

    for (const name in props) {
      const value = props[name];

      if (isDefined(value)) {
        for (const position of positionsByProp.get(name) ?? none) {
          if (value || plugins[position]?.takesFalsy) {
            isDue[position] = 1;
          }
        }
      }
    }
  };

  const applyPlugins = (given: Props, states?: Map<Plugin, unknown>) => {
    const draft: Draft = {
      props: given,
      classes: noClasses,
      refs: none,
      wrappers: none,
      style: undefined,
    };
    findDue(given);

    for (let position = 0; position < plugins.length; position++) {
      const plugin = plugins[position];

      if (!isDue[position] || !plugin?.getChanges) {
        continue;
      }

      if (plugin.createState && !states) {
        return undefined;
      }

      const state =
        plugin.createState && states && getOrInsertWith(states, plugin, plugin.createState);
      const changes = plugin.getChanges(draft.props as never, state as never);
      add(draft, changes);

      if (changes.props) {
        draft.props = { ...draft.props, ...changes.props };
        findDue(draft.props);
      }
    }

    return { props: getHtmlProps(draft, defaults), refs: draft.refs, wrappers: draft.wrappers };
  };

  let last: { readonly given: Props; readonly result: PropsFromPlugins | undefined } | undefined;

  return ((given: Props, states?: Map<Plugin, unknown>) => {
    if (states) {
      return applyPlugins(given, states);
    }

    // Elements that follow each other often have the same props, as the cells of a table do.
    if (!last || !areSameForPlugins(last.given, given)) {
      last = { given, result: hasObservable(given) ? undefined : applyPlugins(given) };
    }

    return last.result;
  }) as ApplyPlugins;
};

const none: readonly never[] = [];

const getPositionsByProp = (plugins: readonly Plugin[]) => {
  const positionsByProp = new Map<string, number[]>();

  for (const [position, { props }] of plugins.entries()) {
    for (const name of props) {
      getOrInsert(positionsByProp, name, []).push(position);
    }
  }

  return positionsByProp;
};

const add = (draft: Draft, { classes, style, ref, wrapper }: Changes) => {
  if (typeof classes === "string") {
    draft.classes = addClass(draft.classes, classes);
  } else {
    for (const name of classes || none) {
      if (name) {
        draft.classes = addClass(draft.classes, name);
      }
    }
  }

  if (style) {
    draft.style = { ...draft.style, ...style };
  }

  if (ref) {
    draft.refs = [...draft.refs, ref];
  }

  if (wrapper) {
    draft.wrappers = [...draft.wrappers, wrapper];
  }
};

const getHtmlProps = ({ props, classes, style }: Draft, defaults?: Props): Props => {
  const { className, $className, style: ownStyle, $style } = props;
  const htmlProps: Record<string, unknown> = { ...defaults };

  for (const name in props) {
    if (name[0] !== "$" && concernsPlugins(name) && props[name] !== undefined) {
      htmlProps[name] = props[name];
    }
  }

  // Few elements need classes to be sorted out, which would cost more than all plugins.
  const given = $className ? cssNames(className as string, $className as ClassNames) : className;

  if (given || classes.text) {
    htmlProps.className =
      given && classes.text ? `${given} ${classes.text}` : given || classes.text;
  }

  if ($style || style) {
    htmlProps.style = { ...($style as Style), ...style, ...(ownStyle as Style) };
  }

  return htmlProps;
};

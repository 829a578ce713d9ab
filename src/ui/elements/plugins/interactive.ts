import { getPlugin } from "../plugin.ts";
import { getPluginStyles } from "../plugin-styles.ts";

type Interactive = {
  /** Shows that what the element stands for is on. */
  readonly active?: boolean | undefined;
  /** `false` is for elements that show the focus of the keyboard in their own way. */
  readonly focusVisibleOutline?: boolean | undefined;
};

const active = "color: var(--iconActiveColor); background-color: var(--iconActiveBackground)";

const { classes, stylesheet } = getPluginStyles("interactive", {
  interactive: `
    border-radius: 2px;
    transition: color 250ms, opacity 250ms, background-color 150ms, box-shadow 150ms;
    &:hover { ${active}; box-shadow: 0 0 0 0 var(--iconActiveBackground) }`,
  // The line itself is the one that every element has.
  "interactive--focus-visible": "&:focus-visible { opacity: 1 }",
  "interactive--no-outline": "&:focus-visible { outline: none; box-shadow: none }",
  "interactive--active": `&, &:hover, &:focus-visible { ${active}; box-shadow: 0 0 0 2px var(--iconActiveBackground) }`,
});

/** The look of small controls, such as icons that can be clicked. */
export const interactivePlugin = getPlugin({
  props: ["$interactive"],
  stylesheet,
  getChanges: ({ $interactive }: { readonly $interactive: true | Interactive }) => {
    const { active = false, focusVisibleOutline = true }: Interactive =
      $interactive === true ? {} : $interactive;

    return {
      classes: [
        classes.interactive,
        active && classes["interactive--active"],
        focusVisibleOutline
          ? classes["interactive--focus-visible"]
          : classes["interactive--no-outline"],
      ],
    };
  },
});

/*
 * Brings `$enabled`, `$disabled` and `disabled` down to one flag, which greys and fades the
 * element and goes on as its `disabled` prop.
 */
import { type EnabledProps, isDisabled } from "../is-disabled.ts";
import { getPlugin } from "../plugin.ts";
import { getPluginStyles } from "../plugin-styles.ts";

const { classes, stylesheet } = getPluginStyles("enabled", {
  disabled: "filter: grayscale(100%); opacity: 50%",
});

export const enabledPlugin = getPlugin({
  props: ["$enabled", "$disabled", "disabled"],
  takesFalsy: true,
  stylesheet,
  getChanges: (
    props: EnabledProps & {
      /** Has no effect here: use `$disabled` or `$enabled`. */
      readonly disabled?: undefined;
    },
  ) => {
    const disabled = isDisabled(props);

    // `disabled` is handed on even when it is false, while `aria-disabled` is left out then.
    return {
      classes: disabled && classes.disabled,
      props: { disabled, ...(disabled && { "aria-disabled": true }) },
    };
  },
});

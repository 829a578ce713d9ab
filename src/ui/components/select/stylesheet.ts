/*
 * Styles a select, from its closed control and chosen values to its menu and options, as one CSS
 * string handed to `asStylesheet` with an id. The rules sit in the `components` cascade layer, so
 * normal declarations outside any layer win over them, whatever their specificity. Colors are
 * drawn from custom properties. The placeholder's passes through `getReadableText` once, when the
 * module is evaluated, and is plain text in the string from then on.
 */
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { getReadableText } from "#core/utilities/texts/readable-colors.ts";

/**
 * Order and specificity matter here. Focused follows hover at equal weight, so a focused control
 * keeps its border under the mouse. The toolbar's grey border needs its `:not`, or it would
 * override both. `hide-focused-items` outweighs the focused background by its third selector, so
 * only the hovered option is lit. Rows with `data-index` are absolute at the top left of the inner
 * `div`: they add no height to it, and each needs its offset from elsewhere. `max-content` with a
 * `min-width` of 100% lets a long row widen and the list scroll.
 */
export const selectStylesheet = asStylesheet({
  id: "ui/components/select/select.css",
  css: `
@layer components {
  .Select {
    min-width: 0;
    color: var(--textColorAccent);
    font-size: var(--font-size);
    cursor: pointer;

    &.theme-toolbar { min-width: 64px; }
  }

  .Select__control {
    display: flex;
    align-items: center;
    justify-content: space-between;
    min-height: 32px;
    padding: 0 4px 0 8px;
    border: 1px solid var(--inputControlBorder);
    border-radius: var(--border-radius);
    background: var(--inputControlBackground);
    transition: border-color 100ms;

    &:hover { border-color: var(--inputControlHoverBorder); }
    &.Select__control--is-focused { border-color: var(--primary); }
    &.Select__control--is-disabled { opacity: 0.5; }
  }

  .theme-toolbar {
    .Select__control:not(:hover, .Select__control--is-focused) { border-color: var(--grey30); }
    .Select__control { min-height: 28px; }
    .Select__option { padding: 0 8px; }
  }

  .Select__value-container { gap: 4px; }
  .Select__single-value { color: inherit; }
  .Select__placeholder { overflow: hidden; color: ${getReadableText("var(--grey25)")}; text-overflow: ellipsis; white-space: nowrap; }

  .Select__indicator {
    display: flex;
    align-items: center;
    color: var(--textColorSecondary);

    &:hover { color: var(--textColorAccent); }
  }

  .Select__multi-value {
    align-items: center;
    margin: 2px 0;
    border-radius: var(--border-radius);
    background: var(--grey60);
    font-size: var(--font-size-small);
    line-height: 20px;
  }

  .Select__multi-value__label { overflow: hidden; padding: 0 4px 0 6px; text-overflow: ellipsis; white-space: nowrap; }

  .Select__multi-value__remove {
    display: flex;
    align-items: center;
    padding: 0 3px;
    color: var(--textColorSecondary);

    &:hover { color: var(--textColorAccent); }
  }

  .Select__menu {
    margin: 4px 0;
    overflow: hidden;
    border: 1px solid var(--borderColor);
    border-radius: 4px;
    background: var(--backgroundPrimary);
    box-shadow: 0 4px 16px var(--boxShadow);
    color: var(--textColorPrimary);
    font-size: var(--font-size);
  }

  .Select__menu-list {
    position: relative;
    overflow: auto;

    > div { position: relative; }

    > div > [data-index] {
      position: absolute;
      top: 0;
      left: 0;
      width: max-content;
      min-width: 100%;
      overflow-wrap: anywhere;
    }
  }

  .Select__group-heading {
    padding: 8px 12px 4px;
    color: var(--textColorSecondary);
    font-size: var(--font-size-small);
    font-weight: 600;
  }

  .Select__option {
    display: flex;
    align-items: center;
    gap: 8px;
    min-height: var(--row-height);
    padding: 0 12px;
    cursor: pointer;

    &.Select__option--is-selected { color: var(--textColorAccent); }
    &.Select__option--is-focused { background: var(--inputOptionHoverColor); }
    &.Select__option--is-disabled { color: var(--textColorDimmed); cursor: default; }
  }

  .Select__option.hide-focused-items:not(:hover) { background: none; }

  .Select__summary {
    display: flex;
    gap: 4px;
    min-width: 0;
    overflow: hidden;

    > :first-child { overflow: hidden; text-overflow: ellipsis; white-space: nowrap; }
    > :nth-child(2) { flex: none; color: var(--textColorSecondary); }
  }

  .MultiSelectList .Select__menu {
    margin-bottom: 0;
    box-shadow: none;
  }

  .Select__menu-notice { padding: 8px 12px; color: var(--textColorSecondary); text-align: center; }
}
`,
});

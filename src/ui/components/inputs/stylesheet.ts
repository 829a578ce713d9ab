/*
 * Styles the inputs through classes on their root, which stand for states such as focused, invalid
 * or disabled. The border and background belong to .input-area, so icons beside the text share one
 * frame with it. Later rules override earlier ones of equal weight, so their order matters.
 * Everything but the keyframes is in the components layer, which yields to styles outside of
 * layers.
 */
import { asStylesheet } from "#core/stylesheets/contracts.ts";

/**
 * Writing .input-area twice adds weight: otherwise the hover rule, with its :not and :hover, would
 * beat the focus colour. A textarea with --rows of 3 gets a min-height of 3 * 20 + 10 = 70px, from
 * the line height and twice the 5px padding. The moving line of validatingLine needs position:
 * relative on .input-area, whose overflow: hidden cuts it off at the edges.
 */
export const inputStylesheet = asStylesheet({
  id: "ui/components/inputs/input.css",
  css: `
@layer components {
  .Input {
    flex: 1;
    min-width: 0;

    > .input-area {
      display: flex;
      align-items: center;
      gap: 8px;
      min-height: 32px;
      padding: 0 8px;
      overflow: hidden;
      border: 1px solid var(--inputControlBorder);
      border-radius: var(--border-radius);
      background: var(--inputControlBackground);
      cursor: text;
      transition: border-color 100ms;

      &:has(> textarea) { align-items: flex-start; }
    }

    &.black > .input-area { background: var(--mainBackground); }

    &:not(.disabled) > .input-area:hover { border-color: var(--inputControlHoverBorder); }
    &.focused > .input-area.input-area { border-color: var(--primary); }
    &.dirty.invalid:not(.validating) > .input-area.input-area { border-color: var(--colorError); }
    &.disabled { opacity: 0.5; }
    &.disabled > .input-area { cursor: default; }

    .input {
      min-width: 0;
      outline: 0;
      color: var(--textColorAccent);
      line-height: 20px;
      text-overflow: ellipsis;
      user-select: text;
    }

    textarea {
      min-height: calc(var(--rows) * 20px + 10px);
      max-height: calc(var(--max-rows) * 20px + 10px);
      padding: 5px 0;
      resize: none;
      field-sizing: content;
    }

    .input::-webkit-search-cancel-button { display: none; }

    > .input-info {
      font-size: var(--font-size-small);
      line-height: 16px;
      overflow-wrap: anywhere;

      > .errors { padding-top: 4px; color: var(--colorError); }
      > .maxLengthIndicator { padding-top: 4px; color: var(--textColorSecondary); }
    }

    /* Toolbars have no room for a second line. */
    &.SearchInput > .input-info > .errors {
      position: absolute;
      z-index: 10;
      margin-top: 2px;
      padding: 4px 8px;
      border: 1px solid var(--colorError);
      border-radius: 4px;
      background: var(--backgroundPrimary);
    }

    &.validatingLine > .input-area::after {
      position: absolute;
      inset: auto 0 0;
      height: 2px;
      background: var(--primary);
      content: "";
      animation: input-validating 1.5s ease-in-out infinite;
    }

    &.validatingLine > .input-area { position: relative; }
  }

  /* As the other controls of toolbars. */
  .SearchInput {
    flex: none;
    width: 250px;

    > .input-area { min-height: 28px; }
    &:not(:hover, .focused) > .input-area { border-color: var(--grey30); }
  }

  .DropFileInput.droppable { outline: 2px dashed var(--primary); outline-offset: -2px; }
}

@keyframes input-validating {
  from { transform: translateX(-100%); }
  to { transform: translateX(100%); }
}
`,
});

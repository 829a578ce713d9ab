import { asStylesheet } from "#core/stylesheets/contracts.ts";

/** Classes that lay out elements: `<div class="flex column gaps">`, and in it `<div class="box grow">`. */
export const layoutStylesheet = asStylesheet({
  id: "@ostrelapp/base-stylesheets/src/layout",
  css: `
.flex {
  display: flex;

  &.inline { display: inline-flex; }
  &.fullsize { width: 100vw; height: 100vh; }

  &.reverse { flex-direction: row-reverse; }
  &.column { flex-direction: column; }
  &.column.reverse { flex-direction: column-reverse; }
  &.wrap { flex-wrap: wrap; }
  &.wrap-reverse { flex-wrap: wrap-reverse; }
  &.gaps { gap: var(--flex-gap, 1em); }

  &.justify-flex-start { justify-content: flex-start; }
  &.justify-flex-end { justify-content: flex-end; }
  &.justify-center { justify-content: center; }
  &.justify-space-around { justify-content: space-around; }
  &.justify-space-between { justify-content: space-between; }

  &.align-flex-start { align-items: flex-start; }
  &.align-flex-end { align-items: flex-end; }
  &.align-center { align-items: center; }
  &.align-stretch { align-items: stretch; }
  &.align-baseline { align-items: baseline; }

  &.content-flex-start { align-content: flex-start; }
  &.content-flex-end { align-content: flex-end; }
  &.content-center { align-content: center; }
  &.content-space-around { align-content: space-around; }
  &.content-space-between { align-content: space-between; }
  &.content-stretch { align-content: stretch; }

  &.auto > * { flex: 1 1 0; }
  &.center > * { margin: auto; }

  > .box {
    &.grow { flex-grow: 1; }
    &.grow-fixed { flex: 1 1 0; }
    &.center { margin: auto; }
    &.left { margin-inline-end: auto; }
    &.right { margin-inline-start: auto; }

    &.self-flex-start { align-self: flex-start; }
    &.self-flex-end { align-self: flex-end; }
    &.self-center { align-self: center; }
    &.self-stretch { align-self: stretch; }
    &.self-baseline { align-self: baseline; }
  }
}

/* An element may set it. Those around it don't. */
@layer reset {
  .flow { --flow-space: 12px; }
}

.flow {
  > * + * { margin-inline-start: var(--flow-space); }

  &.column > * + * {
    margin-block-start: var(--flow-space);
    margin-inline-start: 0;
  }
}
`,
});

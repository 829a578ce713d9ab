/*
 * Holds the looks of what tells the user about a driver: a pill at the bottom with status, paces,
 * peek and caption, and a layer of cues drawn over the window. Both are CSS texts with an id. The
 * first also gives the `data-ai-tool-driving` attributes their effect, and scripts.ts looks for
 * the same names in the driven window, so they must change in both places.
 */
import { asStylesheet } from "#core/stylesheets/contracts.ts";

/**
 * The marked element has no box of its own, but its `visibility` is still inherited by what is in
 * it, and hiding in this way keeps the layout as it was. `pointer-events` is forced on every
 * descendant, so that a value set further down can't win. The pill is centred by `translate` and
 * rises by `transform`; as these are separate properties, the animation doesn't undo the centring.
 * Its `z-index` keeps it one above the cues.
 */
export const drivingPillStylesheet = asStylesheet({
  id: "assistant/driving/pill",
  css: `
[data-ai-tool-driving] {
  display: contents;

  /* A driver neither sees nor presses what tells the user of him. */
  &[data-unseen] { visibility: hidden; }
  &[data-untouchable], &[data-untouchable] * { pointer-events: none !important; }
}

.DrivingPill {
  position: fixed;
  z-index: 2000;
  bottom: 53px;
  left: 50%;
  width: max-content;
  max-width: calc(100vw - 16px);
  translate: -50%;
  animation: driving-pill-rises 200ms;

  > .status {
    display: flex;
    align-items: center;
    gap: 8px;
    padding: 4px 6px 4px 14px;
    border: 1px solid var(--borderColor);
    border-radius: 24px;
    background: var(--backgroundPrimary);
    box-shadow: 0 4px 16px var(--boxShadow);
    color: var(--textColorAccent);
    white-space: nowrap;
  }

  .label {
    display: flex;
    align-items: center;
    gap: 8px;
    min-width: 0;

    > span { overflow: hidden; text-overflow: ellipsis; }
  }

  .dot {
    flex: none;
    width: 8px;
    height: 8px;
    border-radius: 50%;
    background: var(--colorInfo);
    animation: driving-dot-pulses 1.2s infinite ease-in-out;
  }

  .paces {
    display: flex;
    gap: 2px;

    > button { padding: 2px 6px; border-radius: 10px; font-size: var(--font-size-small); }
    > button:hover { background: color-mix(in srgb, var(--textColorPrimary) 15%, transparent); }
    > button[aria-pressed="true"] { background: color-mix(in srgb, var(--colorInfo) 30%, transparent); }
  }

  > .peek {
    display: block;
    position: absolute;
    bottom: calc(100% + 6px);
    left: 50%;
    width: min(720px, 80vw);
    max-height: 50vh;
    overflow: hidden;
    border: 1px solid var(--borderColor);
    border-radius: 6px;
    background: black;
    text-align: left;
    box-shadow: 0 4px 16px var(--boxShadow);
    translate: -50%;
    filter: brightness(0.85);
    animation: driving-fades-in 150ms;

    &:hover { filter: none; }
    > * { height: 40vh; pointer-events: none; }
  }

  > .caption {
    position: absolute;
    top: calc(100% + 4px);
    left: 50%;
    max-width: 80vw;
    overflow: hidden;
    opacity: 0.85;
    color: var(--textColorAccent);
    text-overflow: ellipsis;
    text-shadow: 0 0 4px var(--backgroundPrimary);
    white-space: nowrap;
    translate: -50%;
    animation: driving-fades-in 150ms;
  }

  @media (width <= 560px) { .paces { display: none; } }
}

@keyframes driving-pill-rises { from { opacity: 0; transform: translateY(4px); } }
@keyframes driving-fades-in { from { opacity: 0; } }
@keyframes driving-dot-pulses { 50% { opacity: 0.35; } }

@media (prefers-reduced-motion) {
  .DrivingPill, .DrivingPill * { animation: none !important; }
}
`,
});

/**
 * The layer covers the window but takes no pointer events, so a click on a cue reaches what lies
 * below. Pointer and caption name what glides but not for how long: unless a duration is set on
 * the element, they jump. The ripple's margin is minus half its size, so `left` and `top` are its
 * centre: at `left: 100px` it spans 87 to 113 before scaling.
 */
export const drivingCuesStylesheet = asStylesheet({
  id: "assistant/driving/cues",
  css: `
.DrivingCues {
  position: fixed;
  z-index: 1999;
  inset: 0;
  overflow: hidden;
  pointer-events: none;

  > * { position: absolute; }

  > .pointer {
    width: 26px;
    height: 26px;
    filter: drop-shadow(0 1px 3px rgb(0 0 0 / 0.5));
  }

  > .pointer, > .caption {
    transition: left, top;
    transition-timing-function: cubic-bezier(0.33, 0.1, 0.25, 1);
  }

  > .caption {
    max-width: 60vw;
    padding: 2px 8px;
    overflow: hidden;
    border-radius: 4px;
    background: var(--backgroundPrimary);
    box-shadow: 0 2px 8px var(--boxShadow);
    color: var(--textColorAccent);
    text-overflow: ellipsis;
    white-space: nowrap;
  }

  > .ring {
    border: 2px solid #3d90ce;
    border-radius: 6px;
    box-shadow: 0 0 10px #3d90ce99;
    /* All would delay how it hides. */
    transition: 220ms ease;
    transition-property: left, top, width, height;
  }

  > .ripple {
    width: 26px;
    height: 26px;
    margin: -13px;
    border-radius: 50%;
    background: #3d90ce;
    animation: driving-ripple 420ms ease-out forwards;
  }

  @media (prefers-reduced-motion) {
    > * { transition: none; }
    > .ripple { opacity: 0.6; animation: none; }
  }
}

@keyframes driving-ripple {
  from { opacity: 0.8; scale: 0.25; }
  to { opacity: 0; scale: 2.6; }
}
`,
});

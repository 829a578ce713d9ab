/** An image on the square that most of them are drawn on. Without a colour of its own it takes the icon's. */
const draw = (shapes: string, size = 48) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${size} ${size}">${shapes}</svg>`;

/** Repeats a shape around a point. */
const turn = (count: number, centre: string, getShape: (step: number) => string) =>
  Array.from(
    { length: count },
    (_, step) =>
      `<g transform="rotate(${((step * 360) / count).toFixed(3)} ${centre})">${getShape(step)}</g>`,
  ).join("");

/**
 * The path holds three pins along the top edge, and turn copies them at 0, 90, 180 and 270
 * degrees, which makes twelve. Their coordinates are absolute: centre moves only the point they
 * turn around, not the first three, so on the 48 square the four sides match only around 24 24.
 * The outer two then end 9.5 to either side of 24. The pins stop at y 9, where the body of the cpu
 * image starts; after a quarter turn they lie between x 39 and 45, against its right edge at 39.
 */
const pins = (centre: string) =>
  turn(4, centre, () => `<path d="M14.5 3h3v6h-3zM22.5 3h3v6h-3zM30.5 3h3v6h-3z"/>`);

/**
 * Path data without an element, which the kube-background and kubernetes images each put into a d
 * attribute, so a change here shows in both. It is laid out for a 24 square and mirrored around x
 * 12, with corners at 20.6 and 3.4, 22.7 and 1.3, 16.8 and 7.2. The first of the two images scales
 * it by 30 to fit its 720 square. After the start at 12 1.2 the steps are relative, except for
 * H7.2, which is absolute: moving the start alone sideways would bend the shape, while a transform
 * moves it whole.
 */
const heptagon = "M12 1.2l8.6 4.1 2.1 9.3-5.9 7.4H7.2l-5.9-7.4 2.1-9.3z";

/**
 * A ring with seven spokes for the 24 square, turned by 360 / 7, so at 0.000, 51.429, 102.857
 * degrees and so on. Round caps add half the width to both ends of a spoke: at width 1.2 it
 * reaches from 0.6 to 8 from the centre. The fill has to be none, or the ring would take the fill
 * of the svg and become a disc. kube-background lays width 1.2 over 1.5, which leaves a rim of
 * 0.15; kubernetes draws it in black inside a mask, which cuts it out of the heptagon. The image
 * named helm has its own eight spokes.
 */
const helm = (color: string, width: number) =>
  `<g fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round"><circle cx="12" cy="12" r="5"/>${turn(7, "12 12", () => `<path d="M12 10.8V4.6"/>`)}</g>`;

/**
 * Three faces of a box, 18 wide and 19 high, with x and y as the top left corner of that box
 * rather than its centre. The side faces end at 8.2 and start again at 9.8, and this gap is what
 * parts them, as all three share one fill. In the pods image, cube(15, 3) covers x 15 to 33 and so
 * sits in the middle of 48, while the two below cover 5 to 23 and 25 to 43, from y 24 to 43. An x
 * above 30 or a y above 29 would leave the 48 square.
 */
const cube = (x: number, y: number) =>
  `<path transform="translate(${x} ${y})" d="M9 0l8 4.2-8 4.2-8-4.2zM0 5.9l8.2 4.3V19L0 14.7zM18 5.9l-8.2 4.3V19l8.2-4.3z"/>`;

/** The images that icons show by their names: `<Icon svg="cpu" />` */
export const images = {
  aws: `<svg xmlns="http://www.w3.org/2000/svg" width="800" height="800" viewBox="0 -30 150 150"><g fill="none" stroke="#252F3E" stroke-width="9" stroke-linejoin="round"><path d="M10 22q4-9 14-9 13 0 13 12v25m0-20q-28-4-28 10 0 10 10 10 12 0 18-11"/><path d="M52 14l10 34 12-30 12 30 10-34"/><path d="M138 18q-6-5-14-5-13 0-13 9t14 10q14 2 14 10 0 9-14 9-10 0-16-5"/></g><g fill="#F90"><path d="M8 66q60 34 124 6 5-2 2 3-60 36-128-6-2-4 2-3z"/><path d="M116 62q20-6 26 0 2 10-9 22-4 2-3-2 6-12 3-15-4-4-17-2-3-1 0-3z"/></g></svg>`,
  antigravity: draw(
    `<path fill="none" stroke="currentColor" stroke-width="5" stroke-linecap="round" d="M6 41C16 39 15 8 24 8s8 31 18 33"/>`,
  ),
  azure: `<svg xmlns="http://www.w3.org/2000/svg" width="150" height="150" viewBox="0 0 96 96"><defs><linearGradient id="azure-left" x1="59" y1="8" x2="27" y2="100" gradientUnits="userSpaceOnUse"><stop stop-color="#114a8b"/><stop offset="1" stop-color="#0669bc"/></linearGradient><linearGradient id="azure-shadow" x1="60" y1="50" x2="52" y2="53" gradientUnits="userSpaceOnUse"><stop stop-opacity="0.3"/><stop offset="1" stop-opacity="0"/></linearGradient><linearGradient id="azure-right" x1="46" y1="10" x2="82" y2="100" gradientUnits="userSpaceOnUse"><stop stop-color="#3ccbf4"/><stop offset="1" stop-color="#2892df"/></linearGradient></defs><path fill="url(#azure-left)" d="M33.3 6.5h26L32.4 86.4a4 4 0 0 1-3.8 2.7H8.1a4 4 0 0 1-3.8-5.3L29.5 9.2a4 4 0 0 1 3.8-2.7z"/><path fill="#0078d4" d="M71.2 60H29.9a1.9 1.9 0 0 0-1.3 3.3l26.5 24.7a4.2 4.2 0 0 0 2.8 1.1h23.4z"/><path fill="url(#azure-shadow)" d="M33.3 6.5h26L45 49l20 18-9 21-24-24z"/><path fill="url(#azure-right)" d="M66.6 9.2a4 4 0 0 0-3.8-2.7h-29a4 4 0 0 1 3.8 2.7l25.2 74.6a4 4 0 0 1-3.8 5.3h29a4 4 0 0 0 3.8-5.3z"/></svg>`,
  calendar: draw(
    `<path fill-rule="evenodd" d="M14 4h4v4h12V4h4v4h6a3 3 0 0 1 3 3v29a3 3 0 0 1-3 3H8a3 3 0 0 1-3-3V11a3 3 0 0 1 3-3h6zM9 18v21h30V18z"/><path d="M13 22h5v5h-5zM21.5 22h5v5h-5zM30 22h5v5h-5zM13 30.5h5v5h-5zM21.5 30.5h5v5h-5zM30 30.5h5v5h-5z"/>`,
  ),
  "case-sensitive": draw(
    `<path fill-rule="evenodd" d="M11 9h6l10 30h-5.5l-2.3-7H9l-2.3 7H1.5zm3 6l-3.7 12h7.4zM46 18v21h-4.5v-2.5a8 8 0 0 1-6.5 3c-5 0-8-4.5-8-11s3-11 8-11a8 8 0 0 1 6.5 3V18zm-10 4c-3 0-4.5 2.5-4.5 6.5S33 35 36 35s5.5-2.5 5.5-6.5S39 22 36 22z"/>`,
  ),
  claude: draw(
    `<g stroke="#d97757" stroke-width="4.5" stroke-linecap="round">${turn(6, "24 24", () => `<path d="M24 5v14"/>`)}${turn(6, "24 24", () => `<path d="M32 10l-5 9"/>`)}</g>`,
  ),
  codex: draw(
    `<g fill="none" stroke="currentColor" stroke-width="4" stroke-linecap="round" stroke-linejoin="round"><path d="M24 4l17.3 10v20L24 44 6.7 34V14z"/><path d="M16 18l6 6-6 6M25 31h8"/></g>`,
  ),
  configuration: draw(
    `<path d="M6 11h18v4H6zM34 11h8v4h-8zM6 22h6v4H6zM22 22h20v4H22zM6 33h22v4H6zM38 33h4v4h-4z"/><path d="M26 7h6v12h-6zM14 18h6v12h-6zM30 29h6v12h-6z"/>`,
  ),
  copilot: draw(
    `<path fill-rule="evenodd" d="M10 8h10l4 3 4-3h10l4 4v12l3 4v7c-5 5-13 8-21 8S8 40 3 35v-7l3-4V12zm1 5v8l2 2h6l2-2v-6l-2-2zm18 0l-2 2v6l2 2h6l2-2v-8zM17 29v7h4v-7zM27 29v7h4v-7z"/>`,
  ),
  cpu: draw(
    `${pins("24 24")}<path fill-rule="evenodd" d="M12 9h24a3 3 0 0 1 3 3v24a3 3 0 0 1-3 3H12a3 3 0 0 1-3-3V12a3 3 0 0 1 3-3zM13 13v22h22V13zM18 18h12v12H18z"/>`,
  ),
  disk: draw(
    [6, 19, 32]
      .map(
        (y) =>
          `<path fill-rule="evenodd" d="M8 ${y}h32a3 3 0 0 1 3 3v4a3 3 0 0 1-3 3H8a3 3 0 0 1-3-3v-4a3 3 0 0 1 3-3zm4 2.5a2.5 2.5 0 1 0 0 5 2.5 2.5 0 0 0 0-5z"/>`,
      )
      .join(""),
  ),
  flag: draw(`<path d="M9 5h4v38H9zM15 7c9-4 14 4 25 0v19c-11 4-16-4-25 0z"/>`),
  github: draw(
    `<path d="M24 3a21 21 0 0 0-6.6 40.9c1 .2 1.4-.5 1.4-1v-4c-5.8 1.3-7-2.5-7-2.5-1-2.4-2.3-3-2.3-3-2-1.3.1-1.3.1-1.3 2 .2 3.2 2.2 3.2 2.2 2 3.2 5 2.3 6.2 1.7.2-1.3.7-2.3 1.3-2.8-4.6-.5-9.6-2.3-9.6-10.4 0-2.3.8-4.2 2.2-5.6-.2-.6-1-2.7.2-5.6 0 0 1.8-.6 5.8 2.1a20 20 0 0 1 10.6 0c4-2.7 5.8-2.1 5.8-2.1 1.1 2.9.4 5 .2 5.6a8.2 8.2 0 0 1 2.2 5.6c0 8.1-5 9.9-9.7 10.4.8.7 1.4 2 1.4 3.9v5.8c0 .5.4 1.2 1.4 1A21 21 0 0 0 24 3z"/>`,
  ),
  gpu: draw(
    `<path fill-rule="evenodd" d="M7 10h36a2 2 0 0 1 2 2v20a2 2 0 0 1-2 2H7zm18 4a8 8 0 1 0 0 16 8 8 0 0 0 0-16z"/><path d="M3 6h3v36H3zM11 36h4v5h-4zM17 36h4v5h-4zM23 36h4v5h-4zM29 36h4v5h-4z"/><circle cx="25" cy="22" r="4"/>`,
  ),
  group: draw(
    `<path d="M6 6h15v15H6zM27 6h15v15H27zM6 27h15v15H6z"/><path fill-rule="evenodd" d="M27 27h15v15H27zm3.5 3.5v8h8v-8z"/>`,
  ),
  helm: draw(
    `<g fill="none" stroke="currentColor" stroke-width="4"><circle cx="24" cy="24" r="10"/>${turn(8, "24 24", () => `<path d="M24 4v10"/>`)}</g><circle cx="24" cy="24" r="3.5"/>`,
  ),
  "kube-background": `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 720 720"><g transform="scale(30)"><path fill="#326ce5" d="${heptagon}"/>${helm("#ffffff", 1.5)}${helm("#22252a", 1.2)}</g></svg>`,
  kubernetes: `<svg xmlns="http://www.w3.org/2000/svg" width="24" height="24" viewBox="0 0 24 24"><mask id="kubernetes-wheel"><path fill="#ffffff" d="M0 0h24v24H0z"/>${helm("#000000", 1.2)}</mask><path fill="#326ce5" mask="url(#kubernetes-wheel)" d="${heptagon}"/></svg>`,
  "logo-ostrel": `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 512 512"><path fill-rule="evenodd" d="M256 32a224 224 0 1 0 0 448 224 224 0 0 0 0-448zm0 88a136 136 0 1 1 0 272 136 136 0 0 1 0-272z"/><circle cx="256" cy="256" r="64"/></svg>`,
  memory: draw(
    `<g transform="rotate(-45 24 24)"><path fill-rule="evenodd" d="M3 15h42v5a3 3 0 0 0 0 6v4H3v-4a3 3 0 0 0 0-6zm6 4v6h6v-6zm12 0v6h6v-6zm12 0v6h6v-6z"/><path d="M6 32h4v4H6zM13 32h4v4h-4zM20 32h4v4h-4zM27 32h4v4h-4zM34 32h4v4h-4z"/></g>`,
  ),
  network: draw(`<path d="M15 5l10 12h-7v26h-6V17H5zM33 43L23 31h7V5h6v26h7z"/>`),
  nodes: draw(
    `<path d="M18 4h12v12H18zM4 32h12v12H4zM32 32h12v12H32zM22 16h4v6h14v10h-4v-6H12v6H8V22h14z"/>`,
  ),
  npm: draw(`<path fill-rule="evenodd" d="M4 4h40v40H4zm8 8v24h12V20h6v16h6V12z"/>`),
  opencode: draw(
    `<path fill-rule="evenodd" d="M9 4h30v40H9zm8 8v24h14V12z"/><path opacity="0.4" d="M17 20h14v16H17z"/>`,
  ),
  "ostrel-logo": `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 497.43 228.97"><title>Ostrel logo</title><g fill="#3d90ce"><path fill-rule="evenodd" d="M114.5 0a114.5 114.5 0 1 0 0 229 114.5 114.5 0 0 0 0-229zm0 45a69.5 69.5 0 1 1 0 139 69.5 69.5 0 0 1 0-139z"/><circle cx="114.5" cy="114.5" r="33"/><text x="250" y="150" font-family="Open Sans, sans-serif" font-size="96" font-weight="700" textLength="245">Ostrel</text></g></svg>`,
  pods: draw(`${cube(15, 3)}${cube(5, 24)}${cube(25, 24)}`),
  regex: draw(
    `<path d="M6 32h8v8H6zM29 7h4v9l8-4.6 2 3.5-8 4.6 8 4.6-2 3.5-8-4.6v9h-4v-9l-8 4.6-2-3.5 8-4.6-8-4.6 2-3.5 8 4.6z"/>`,
  ),
  "spinner-bars": `<svg xmlns="http://www.w3.org/2000/svg" width="200" height="200" viewBox="0 0 100 100" style="margin:auto;background:none;display:block">${turn(
    15,
    "50 50",
    (step) =>
      `<rect x="47.5" y="20.5" width="5" height="15" rx="2.25" fill="#000000"><animate attributeName="opacity" values="1;0" keyTimes="0;1" dur="1s" begin="-${(14 - step) / 15}s" repeatCount="indefinite"/></rect>`,
  )}</svg>`,
  storage: draw(
    `<path d="M24 4c10 0 17 3 17 6.5S34 17 24 17 7 14 7 10.5 14 4 24 4zM7 15c3 4 10 5.5 17 5.5S38 19 41 15v9c0 3.5-7 6.5-17 6.5S7 27.5 7 24zM7 28.5C10 32.5 17 34 24 34s14-1.5 17-5.5v9C41 41 34 44 24 44S7 41 7 37.5z"/>`,
  ),
  terminal: draw(
    `<path fill="#87909C" fill-rule="evenodd" d="M2 0h14.1a2 2 0 0 1 2 2v14.1a2 2 0 0 1-2 2H2a2 2 0 0 1-2-2V2a2 2 0 0 1 2-2zm2.3 4.2L3.1 5.4l3 3-3 3 1.2 1.2 4.2-4.2zM9 12v1.7h6V12z"/>`,
    18.1,
  ),
  "tiller-crest": draw(
    `<path fill-rule="evenodd" d="M24 3l17 8.3 4.2 18.3L33.4 44.4H14.6L2.8 29.6 7 11.3zm0 7a14.5 14.5 0 1 0 0 29 14.5 14.5 0 0 0 0-29z"/>${turn(7, "24 24.5", () => `<path d="M22.7 12h2.6v10h-2.6z"/>`)}<circle cx="24" cy="24.5" r="4"/>`,
  ),
  wheel: `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 256 249"><g fill="none" stroke="#FFFFFF" stroke-width="16" stroke-linecap="round"><circle cx="128" cy="124.5" r="72"/><circle cx="128" cy="124.5" r="20"/>${turn(8, "128 124.5", () => `<path d="M128 104V12"/>`)}</g></svg>`,
  workloads: draw(
    `<path d="M24 3l18 9-18 9-18-9zM6 20l18 9 18-9v5l-18 9-18-9zM6 31l18 9 18-9v5l-18 9-18-9z"/>`,
  ),
} as const;

/**
 * The union of the keys above, so a new image can be named as soon as it is added. Renaming or
 * removing one stops getImageIcon calls with the old name from compiling, but the svg prop of Icon
 * also takes other strings: there an old name still compiles, finds no image and leaves the icon
 * without a drawing. The rule in the icon stylesheet that recolours the bars finds its image by
 * the text spinner-bars, which the compiler doesn't compare with this type either.
 */
export type ImageName = keyof typeof images;

/** What is drawn for frames and islands has a dark line around each of its parts. In a painting, that is a crease. */

const PATH = /<path ([^>]*)\/>/g;
const STROKE = / stroke="[^"]*"/;

const attributeOf = (attributes: string | undefined, name: string) =>
  attributes?.match(new RegExp(`(?:^| )${name}="([^"]*)"`))?.[1];

/** Rewrites each path's attributes; it is told whether the path's stroke is ink. */
function rewritten(markup: string, rewrite: (attributes: string, isInk: boolean) => string) {
  const paths = [...markup.matchAll(PATH)].map(([, attributes]) => attributes);
  const courses = paths.map((attributes) => attributeOf(attributes, 'd'));
  let at = -1;
  return markup.replace(PATH, (_, attributes: string) => {
    at++;
    // A wire is several strokes along one course. The lowest is its edge, unless it is the faint halo of a light.
    const isEdge =
      courses[at] === courses[at + 1] &&
      courses[at] !== courses[at - 1] &&
      !attributeOf(attributes, 'opacity');
    return `<path ${rewrite(attributes, attributeOf(attributes, 'fill') !== 'none' || isEdge)}/>`;
  });
}

/** The painter brings his own light, and filters cost more than all else. */
export const unfiltered = (markup: string) => markup.replace(/ ?filter="[^"]*"/g, '');

export const withoutInk = (markup: string) =>
  rewritten(unfiltered(markup), (attributes, isInk) => (isInk ? attributes.replace(STROKE, '') : attributes));

export const withFaintInk = (markup: string) =>
  rewritten(markup, (attributes, isInk) => (isInk ? `${attributes} stroke-opacity="0.4"` : attributes));

/** White where the thing is, and black along its ink. */
export const creasesOf = (markup: string) =>
  rewritten(unfiltered(markup), (attributes, isInk) =>
    attributes
      .replace(/ fill="(?!none)[^"]*"/, ' fill="#fff"')
      .replace(STROKE, ` stroke="${isInk ? '#000' : '#fff'}"`),
  );

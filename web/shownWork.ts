const NAME = 'work.json';

/** What the platform says of the work that it shows. Static files, and some servers' pages for all that is missing, say nothing. */
async function askAt<Work>(page: string): Promise<Work | undefined> {
  try {
    const reply = await fetch(page + NAME);
    return reply.ok ? await reply.json() : undefined;
  } catch {
    return undefined;
  }
}

/** The work for this page. When the platform shows one on the other player's page, the reader is led there. */
export async function shownWork<Work>(otherPage: string): Promise<Work | undefined> {
  const work = await askAt<Work>('./');
  if (work || !(await askAt(otherPage))) return work;
  location.replace(otherPage);
  // Nothing more is to happen here.
  return new Promise(() => {});
}

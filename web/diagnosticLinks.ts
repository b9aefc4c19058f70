/** Pages for trying out a host by hand, by what they show. */
const PAGES = {
  host: 'host',
  'app files': 'test',
  presses: 'test_back',
  storage: 'test_lcoalStorage',
  reports: 'test_report_um_data',
  WebGL: 'test_webgl',
  downloads: 'test_down',
};

/** Leads engineers to the diagnostic pages, from the foot of this one. */
export function showDiagnosticLinks(): void {
  const links = document.createElement('nav');
  for (const [title, page] of Object.entries(PAGES)) {
    const link = document.createElement('a');
    link.href = `./js/${page}.html`;
    link.textContent = title;
    links.append(link);
  }
  document.body.append(links);
}

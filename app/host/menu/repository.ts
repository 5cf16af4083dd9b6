import type { Repository } from '../../shared/menu';

/**
 * Takes a login out of the address, which others may read. Refuses what git would take for an option or for a command
 * to run.
 */
export function readRepository(given: Repository): Repository {
  const repo = given.repo.trim();
  if (!repo || /^-|^\w[\w+.-]*::/.test(repo)) throw new Error(`"${repo}" is no address of a git repository.`);
  if (!/^https?:/.test(repo) || !URL.canParse(repo)) return { ...given, repo };
  const url = new URL(repo);
  const { username, password } = url;
  url.username = '';
  url.password = '';
  return {
    ...given,
    repo: username || password ? url.href : repo,
    username: given.username || decodeURIComponent(username),
    password: given.password || decodeURIComponent(password),
  };
}

/** The folder that git would make for a repository. */
export const repositoryName = (repo: string) => /([^/\\:]+?)(\.git)?[/\\]*$/.exec(repo)?.[1] ?? 'dialogs';

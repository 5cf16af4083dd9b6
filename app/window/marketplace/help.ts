export const help = `
<b>Your dialogs folder</b>
<p>Choose a folder with Select Folder first. Dialogs that you add are kept there, and stay when the program is
updated.</p>
<b>Adding a dialog</b>
<ol>
<li>Choose the chapter of the ribbon that it belongs to.</li>
<li>Choose the dialog's file.</li>
<li>Press Upload, then Install on the dialog's card.</li>
<li>The dialog is in its chapter of the ribbon.</li>
</ol>`;

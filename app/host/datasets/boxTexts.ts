export const rDataWarning = `Kivora Statistics will open a R data file that contains an object of class data.frame in the grid, to proceed click YES.

For EXPERIENCED R PROGRAMMERS ONLY
If you have created R objects, opening R data files that contain objects with the same name can overwrite the existing objects you created.
You can cancel and save all the current R objects which you can load later if required.
To save and subsequently load the R objects run commands below from Kivora R command editor.
To save:  save.image(file='filename.rdata') # filename.rdata is the file name where objects will be saved.
To load:  load(file='filename.rdata') # filename.rdata is the file name from which objects will be loaded.
'filename.rdata' is filename with forward slashed path e.g. 'C:/myfolder/myobjects.rdata'

To proceed and open RData file click YES.`;

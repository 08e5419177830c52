// pack.js FILE…: leaves FILE.br beside each that is newer than that. The server hands it to browsers that read it, a quarter less than it packs itself.
const fs = require('fs'), zlib = require('zlib'), { BROTLI_PARAM_QUALITY, BROTLI_PARAM_LGWIN } = zlib.constants;
for (const file of process.argv.slice(2)) {
    const packed = file + '.br';
    if (fs.existsSync(packed) && fs.statSync(packed).mtimeMs > fs.statSync(file).mtimeMs) continue;
    const params = { [BROTLI_PARAM_QUALITY]: 11, [BROTLI_PARAM_LGWIN]: 24 };
    zlib.brotliCompress(fs.readFileSync(file), { params }, (error, bytes) => {
        if (error) throw error;
        fs.writeFileSync(packed, bytes);
    });
}
